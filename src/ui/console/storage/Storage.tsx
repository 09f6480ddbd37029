import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import type { StorageGroupRecord, StorageListAnswer, StorageMode } from '@/lib/records';
import { useStore } from '@/lib/store';
import { ConsolePage } from '../../common/ConsolePage';
import { FocusArea, useFailureNotice, useLoad, useStepBack } from '../../kit';
import { StorageList } from './StorageList';
import { StorageReview } from './StorageReview';
import type { SortKey } from './texts';
import { useStorageMode } from './use-storage-mode';

/** What the groups keep on the server, for how long, and the way to delete it. */
export function AdminStorage() {
  const account = useStore(({ me }) => me?.id ?? '');
  return (
    <ConsolePage title={t('storage.title')}>
      <Storage key={account} account={account} />
    </ConsolePage>
  );
}

export interface StorageQuery {
  page: number;
  sort: SortKey;
  direction: 'asc' | 'desc';
}

async function loadGroups({ page, sort, direction }: StorageQuery): Promise<StorageListAnswer> {
  const query = { page, limit: 30, sort, direction };
  // Whoever deletes a group's files sends its name.
  return ask('GET /admin/storage', { query }, { names: 'exact' });
}

function Storage({ account }: { account: string }) {
  const [query, setQuery] = useState<StorageQuery>({ page: 1, sort: 'media', direction: 'desc' });
  const [open, setOpen] = useState<StorageGroupRecord | null>(null);
  const { loaded, reload } = useLoad(JSON.stringify(query), () => loadGroups(query), {
    untilDenied: true,
  });
  useFailureNotice(loaded);
  /** What the last list has told of the cleanup, also while the next one is on its way. */
  const [listed, setListed] = useState<StorageMode>();
  if (loaded.kind === 'ready' && loaded.value.storage_v2 !== listed) {
    setListed(loaded.value.storage_v2);
  }
  const { mode, verifyMode, onModeChange, reloadMode } = useStorageMode(listed);
  const retry = () => {
    reload();
    reloadMode();
  };
  const close = () => {
    setOpen(null);
    retry();
  };
  useStepBack(open !== null, close);
  return (
    <FocusArea style={styles.faces}>
      {open ? (
        <StorageReview
          group={open}
          account={account}
          mode={mode}
          verifyMode={verifyMode}
          onClose={close}
          onModeChange={onModeChange}
        />
      ) : (
        <StorageList
          loaded={loaded}
          retry={retry}
          mode={mode}
          query={query}
          onQuery={setQuery}
          onOpen={setOpen}
        />
      )}
    </FocusArea>
  );
}

const styles = StyleSheet.create({ faces: { flex: 1 } });
