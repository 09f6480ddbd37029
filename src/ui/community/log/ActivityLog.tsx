/*
 * Shows a community's activity log to its team, from new to old, loading page after page. The
 * pages are joined into one value that feeds the list. Scrolling near the end and the footer's
 * button both call the same `loadMore`, and the footer follows the paging state.
 */
import { useEffect } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { sameDay } from '@/i18n/format';
import { logPage } from '@/lib/community-log';
import { errText } from '@/lib/error-texts';
import type { AuditAnswer } from '@/lib/records';
import { toast } from '@/lib/toast';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Button,
  Empty,
  LongList,
  type Pages,
  RowGuard,
  ScreenAwaited,
  TextColumn,
  usePages,
  useScreenBottomPadding,
} from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { LogEntry } from './LogEntry';

/**
 * An estimate of a row's height to start from; real rows differ, as some carry quotes or a day
 * heading.
 */
const USUAL_ENTRY = 90;
/** The next page loads this many screens before the end. */
const NEAR_END = 0.4;

/** The log of what was done in a community, and by whom. */
export const ActivityLog = ({ id }: { id: string }) => (
  <CommunityPage
    id={id}
    title={t('chat.audit.activityLogId')}
    subtitle={t('chat.audit.recentCommunityActivityId')}
    may={({ isTeam }) => isTeam}
  >
    {() => <Entries id={id} />}
  </CommunityPage>
);

/**
 * A component of its own, so that its hooks, and with them the loading, start only when
 * CommunityPage calls its child function.
 */
function Entries({ id }: { id: string }) {
  // The first page is asked for without a cursor, the later ones with `next` of the answer before.
  // The joined value must take over the older answer's `next`; with the shown one, the same page
  // would be asked for again.
  const log = usePages(
    id,
    (before?: AuditAnswer) => logPage(id, before?.next),
    (shown, older) => ({ events: [...shown.events, ...older.events], next: older.next }),
    { stays: true },
  );
  const { loaded, reload, paging, loadMore } = log;
  // Depends on the paging state alone, so a render for another reason doesn't repeat the toast.
  useEffect(() => {
    if (paging.kind === 'failed') toast(errText(paging.error), 'err');
  }, [paging]);
  const paddingBottom = useScreenBottomPadding();

  // This early return has to stay below all the hooks, which must run in the same order in each
  // render.
  if (loaded.kind !== 'ready') {
    return <ScreenAwaited loaded={loaded} retry={reload} />;
  }
  const { events } = loaded.value;
  return (
    <LongList
      data={events}
      keyExtractor={(event) => event.id}
      renderItem={({ item, index }) => {
        // The row above is the newer one. An entry begins a day if it is the first or its
        // neighbour is from another day: with Tuesday 9:00, Monday 22:00 and Monday 20:00, the
        // first two get a heading.
        const newer = events[index - 1];
        return (
          <RowGuard of={item}>
            <TextColumn>
              <LogEntry
                chatId={id}
                event={item}
                beginsDay={!newer || !sameDay(newer.at, item.at)}
              />
            </TextColumn>
          </RowGuard>
        );
      }}
      recycleItems
      estimatedItemSize={USUAL_ENTRY}
      onEndReachedThreshold={NEAR_END}
      onEndReached={loadMore}
      ListEmptyComponent={
        <Empty
          icon="history"
          title={t('chat.audit.noActivityYetId')}
          sub={t('chat.audit.editsDeletionsRemovalsAndSettingsChangesAppearId')}
        />
      }
      ListFooterComponent={<End {...log} />}
      contentContainerStyle={{ paddingBottom }}
      style={styles.list}
    />
  );
}

/** Older entries load by themselves. After a failure, they load on a press or a new scroll. */
function End({ paging, loadMore }: Pages<AuditAnswer>) {
  const theme = useTheme();
  // Any state other than idle or loading gets the button to try again.
  if (paging.kind === 'idle') return null;
  return (
    <View style={styles.end}>
      {paging.kind === 'loading' ? (
        <ActivityIndicator color={theme.accent} />
      ) : (
        <Button small kind="secondary" title={t('common.tryAgain')} onPress={loadMore} />
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  end: { alignItems: 'center', padding: 16 },
});
