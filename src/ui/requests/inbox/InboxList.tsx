import { LegendList } from '@legendapp/list/react-native';
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from 'zustand';
import { t } from '@/i18n';
import {
  Announced,
  Button,
  Empty,
  Header,
  Icon,
  Press,
  RowGuard,
  Screen,
  SettingsLoadState,
  useScreenBottomPadding,
  useScreenFocus,
} from '../../kit';
import { openScreen } from '../../shell/missing-screens';
import { useTheme } from '../../theme';
import type { ReviewList } from '../look-up-review';
import { createInbox, type InboxState, type InboxVisit, visitInbox } from './inbox';
import { InboxTabs } from './InboxTabs';
import { watchInbox } from './lists';
import { RequestRow } from './RequestRow';

const USUAL_ROW = 84;

/** The lists of one group or of all, loaded anew with each visit and each news. */
function useInbox(tab: ReviewList, groupId: string | undefined) {
  const [inbox] = useState(createInbox);
  const visit = useRef<InboxVisit>(null);
  const isInFront = useScreenFocus();
  useEffect(() => {
    if (!isInFront) return undefined;
    const here = visitInbox(inbox, tab, groupId);
    visit.current = here;
    const endWatch = watchInbox(groupId, () => here.refresh());
    return () => {
      endWatch();
      here.end();
      visit.current = null;
    };
  }, [groupId, inbox, isInFront, tab]);
  return {
    ...useStore(inbox),
    refresh: () => visit.current?.refresh(true),
    loadMore: () => visit.current?.loadMore(),
  };
}

interface InboxListProps {
  /** Without it, the requests of all groups that the user decides about. */
  groupId?: string;
  title?: string;
}

/** What members have written to their teams, new or put on hold. */
export function InboxList({ groupId, title }: InboxListProps) {
  const [tab, setTab] = useState<ReviewList>('pending');
  const inbox = useInbox(tab, groupId);
  const page = inbox.pages[tab];
  const paddingBottom = useScreenBottomPadding();
  return (
    <Screen>
      <Header
        title={t('privateRequests.title')}
        subtitle={title}
        right={groupId !== undefined && <BlocksButton groupId={groupId} />}
      />
      <InboxTabs selected={tab} counts={inbox.counts} onSelect={setTab} />
      <LegendList
        key={tab}
        data={page?.requests ?? []}
        keyExtractor={({ id }) => id}
        renderItem={({ item }) => (
          <RowGuard of={item}>
            <RequestRow request={item} tab={tab} />
          </RowGuard>
        )}
        estimatedItemSize={USUAL_ROW}
        ListEmptyComponent={<NoRequests tab={tab} inbox={inbox} retry={inbox.refresh} />}
        ListFooterComponent={
          page && page.requests.length > 0 && (page.next !== null || inbox.failed) ? (
            <More inbox={inbox} refresh={inbox.refresh} loadMore={inbox.loadMore} />
          ) : null
        }
        refreshing={inbox.isPulled}
        onRefresh={inbox.refresh}
        contentContainerStyle={{ paddingBottom }}
        style={styles.list}
      />
    </Screen>
  );
}

function BlocksButton({ groupId }: { groupId: string }) {
  const theme = useTheme();
  return (
    <Press
      accessibilityLabel={t('privateRequests.blocksTitle')}
      onPress={() => openScreen('chat/private-blocks', groupId)}
      style={styles.blocks}
    >
      <Icon name="block" size={22} color={theme.barInk} />
    </Press>
  );
}

interface NoRequestsProps {
  tab: ReviewList;
  inbox: InboxState;
  retry: () => void;
}

function NoRequests({ tab, inbox, retry }: NoRequestsProps) {
  if (inbox.failed) {
    return (
      <Empty
        icon="alert"
        title={t('privateRequests.loadError')}
        action={<Button title={t('common.tryAgain')} loading={inbox.isPulled} onPress={retry} />}
      />
    );
  }
  if (!inbox.pages[tab]) return <SettingsLoadState retry={retry} />;
  return (
    <Empty
      icon="chats"
      title={t(tab === 'held' ? 'privateRequests.heldEmpty' : 'privateRequests.empty')}
    />
  );
}

interface MoreProps {
  inbox: InboxState;
  refresh: () => void;
  loadMore: () => void;
}

/** Below the list: the way to its rest, or to another try. */
const More = ({ inbox, refresh, loadMore }: MoreProps) => (
  <View style={styles.more}>
    <Announced dim={2} center>
      {inbox.failed && t('privateRequests.loadError')}
    </Announced>
    <Button
      kind="secondary"
      title={t(inbox.failed ? 'common.tryAgain' : 'privateRequests.loadMore')}
      loading={inbox.isLoadingMore || inbox.isPulled}
      onPress={inbox.failed === 'refresh' ? refresh : loadMore}
    />
  </View>
);

const styles = StyleSheet.create({
  list: { flex: 1 },
  blocks: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  more: { gap: 10, padding: 16 },
});
