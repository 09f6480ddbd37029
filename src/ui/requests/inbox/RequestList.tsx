/*
 * Shows the loaded requests of one tab and everything around them: loading, empty, failed and more
 * to load. It reads the inbox state and changes it only through `refresh` and `loadMore`. New rows
 * above normally leave the view where it is; only a reader who is at the top is scrolled to them.
 * The footer's button repeats whichever load failed, or else fetches the next page.
 */
import { useEffect, useRef } from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import {
  Announced,
  Button,
  Empty,
  Failure,
  FocusArea,
  LongList,
  type LongListRef,
  PullToRefresh,
  RowGuard,
  SettingsLoadState,
  TextColumn,
  useReducedMotion,
  useScreenBottomPadding,
} from '../../kit';
import type { ReviewList } from '../look-up-review';
import type { InboxState } from './inbox';
import { RequestRow } from './RequestRow';

const USUAL_ROW = 92;

interface RequestListProps {
  tab: ReviewList;
  inbox: InboxState;
  /**
   * Counts as a pull by the user, also when a retry button calls it.
   */
  refresh: () => void;
  /**
   * Ignored while another load runs, and when there is no next page.
   */
  loadMore: () => void;
}

/** One list of the inbox. Keeps its place when requests above it come or go. */
export function RequestList({ tab, inbox, refresh, loadMore }: RequestListProps) {
  const page = inbox.pages[tab];
  const requests = page?.requests ?? [];
  // A failure keeps the footer even at the end of the list, since its message and retry button are
  // there. With 12 requests and no next page, it appears only after a failure. Without rows,
  // NoRequests takes over.
  const hasMore = !!page && requests.length > 0 && (page.next !== null || inbox.failed !== null);
  const paddingBottom = useScreenBottomPadding();
  return (
    <FocusArea style={styles.area}>
      <PullToRefresh isRefreshing={inbox.isPulled} onRefresh={refresh}>
        <LongList
          {...useNewestInSight(requests[0]?.id)}
          data={requests}
          keyExtractor={({ id }) => id}
          renderItem={({ item }) => (
            <RowGuard of={item}>
              <RequestRow request={item} tab={tab} />
            </RowGuard>
          )}
          recycleItems
          estimatedItemSize={USUAL_ROW}
          maintainVisibleContentPosition
          ListEmptyComponent={<NoRequests tab={tab} inbox={inbox} retry={refresh} />}
          ListFooterComponent={
            hasMore ? (
              <TextColumn>
                <More inbox={inbox} refresh={refresh} loadMore={loadMore} />
              </TextColumn>
            ) : null
          }
          refreshing={inbox.isPulled}
          onRefresh={refresh}
          contentContainerStyle={{ paddingBottom }}
          style={styles.area}
        />
      </PullToRefresh>
    </FocusArea>
  );
}

/**
 * Offsets below this count as the top: 7.5 does, 8 doesn't. So do the negative ones of an
 * overscroll.
 */
const NEAR_TOP = 8;
/** How long the list takes to restore its place. */
const SETTLED_MS = 50;

/** At the list's top, new requests scroll in, slowly enough not to shift a row under a finger. */
function useNewestInSight(first: string | undefined) {
  const list = useRef<LongListRef>(null);
  // True at first, as a new list starts at the top. A ref, so that scrolling doesn't render the
  // list again.
  const isAtTop = useRef(true);
  const isReduced = useReducedMotion(false);
  // Runs when another request becomes the first. Loading a further page adds rows at the end,
  // keeps `first` and so causes no scroll.
  useEffect(() => {
    if (!isAtTop.current) return undefined;
    // Waits until the list has put its old rows back in place, which would otherwise compete with
    // this scroll.
    const timer = setTimeout(
      () => void list.current?.scrollToOffset({ offset: 0, animated: !isReduced }),
      SETTLED_MS,
    );
    // If two new requests arrive 20 ms apart, the first timer is dropped and the list scrolls
    // once. It also stops a scroll after unmounting.
    return () => clearTimeout(timer);
  }, [first, isReduced]);
  return {
    ref: list,
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      isAtTop.current = nativeEvent.contentOffset.y < NEAR_TOP;
    },
  };
}

type NoRequestsProps = Pick<RequestListProps, 'tab' | 'inbox'> & { retry: () => void };

function NoRequests({ tab, inbox, retry }: NoRequestsProps) {
  // Comes before the check for a page: a denied load empties `pages` and sets `failed`, and would
  // otherwise look like a first load.
  if (inbox.failed) {
    return (
      <Failure
        title={t('privateRequests.loadError')}
        reason={errText(inbox.error)}
        retry={retry}
        isTrying={inbox.isPulled}
      />
    );
  }
  // A missing page means that this list has never been loaded; a page without requests is truly
  // empty.
  if (!inbox.pages[tab]) return <SettingsLoadState retry={retry} />;
  return (
    <Empty
      icon="chats"
      title={t(tab === 'held' ? 'privateRequests.heldEmpty' : 'privateRequests.empty')}
    />
  );
}

/** Below the list: loads more, or tries again after a failure. */
const More = ({ inbox, refresh, loadMore }: Omit<RequestListProps, 'tab'>) => (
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
  area: { flex: 1 },
  more: { gap: 10, padding: 16 },
});
