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

/** What each group stores on the server, for how long, and the means to delete it. */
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
  // Exact names, since one must be sent back to delete a group's files.
  return ask('GET /admin/storage', { query }, { names: 'exact' });
}

function Storage({ account }: { account: string }) {
  const [query, setQuery] = useState<StorageQuery>({ page: 1, sort: 'media', direction: 'desc' });
  const [open, setOpen] = useState<StorageGroupRecord | null>(null);
  const { loaded, reload } = useLoad(JSON.stringify(query), () => loadGroups(query), {
    untilDenied: true,
  });
  useFailureNotice(loaded);
  /** The state of the cleanup by the last list, kept while the next one loads. */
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
