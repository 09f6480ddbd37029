/*
 * Runs the inbox screen with its tabs and the list of the chosen one. One store per mounted inbox
 * keeps the pages of both tabs, while a visit ties it to one tab and group for as long as the
 * screen is in front. Switching tabs ends the visit and starts another on the same store, so a
 * list loaded before shows at once.
 */
import { useEffect, useRef, useState } from 'react';
import { useStore } from 'zustand';
import { t } from '@/i18n';
import { openScreen } from '../../common/open-screen';
import { Header, IconButton, Screen, useScreenFocus } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { ReviewList } from '../look-up-review';
import { createInbox, type InboxVisit, visitInbox } from './inbox';
import { InboxTabs } from './InboxTabs';
import { watchInbox } from './lists';
import { RequestList } from './RequestList';

/** The lists of one group or of all, reloaded on each visit and change. */
function useInbox(tab: ReviewList, groupId: string | undefined) {
  const [store] = useState(createInbox);
  // Null between visits, when `refresh` and `loadMore` do nothing.
  const visit = useRef<InboxVisit>(null);
  const isInFront = useScreenFocus();
  useEffect(() => {
    if (!isInFront) return undefined;
    // Starting a visit requests nothing by itself: loads begin with `refresh`. The watcher holds
    // this very visit, so a late call can't reach the next one.
    const here = visitInbox(store, tab, groupId);
    visit.current = here;
    const endWatch = watchInbox(groupId, () => here.refresh());
    return () => {
      endWatch();
      here.end();
      visit.current = null;
    };
  }, [groupId, isInFront, store, tab]);
  return {
    inbox: useStore(store),
    // True marks it as the user's wish, so the wait and a failure are shown. The watcher's
    // refreshes leave it out.
    refresh: () => visit.current?.refresh(true),
    loadMore: () => visit.current?.loadMore(),
  };
}

interface InboxListProps {
  /** Without it, shows the requests of all groups that the user reviews. */
  groupId?: string;
  title?: string;
}

/** Requests from members to their teams, new or on hold. */
export function InboxList({ groupId, title }: InboxListProps) {
  const [tab, setTab] = useState<ReviewList>('pending');
  const { inbox, refresh, loadMore } = useInbox(tab, groupId);
  // The key gives each tab its own RequestList, which starts at the top instead of inheriting the
  // other's scroll position.
  return (
    <Screen>
      <Header
        title={t('privateRequests.title')}
        subtitle={title}
        right={groupId !== undefined && <BlocksButton groupId={groupId} />}
      />
      <InboxTabs selected={tab} counts={inbox.counts} onSelect={setTab} />
      <RequestList key={tab} tab={tab} inbox={inbox} refresh={refresh} loadMore={loadMore} />
    </Screen>
  );
}

function BlocksButton({ groupId }: { groupId: string }) {
  const { barInk } = useTheme();
  return (
    <IconButton
      icon="block"
      label={t('privateRequests.blocksTitle')}
      color={barInk}
      onPress={() => openScreen('chat/private-blocks', groupId)}
    />
  );
}
