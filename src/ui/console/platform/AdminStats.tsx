/*
 * Polls the platform's counters and lays them out as tiles above a link to the device switch
 * history. TILES decides which counters appear and in what order; Stats loads one record for all
 * of them, and StatTile picks its own figures from it by key. A main counter that the server
 * doesn't send shows as a dash, so an older or partial answer still gives a complete screen.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t, type TextKey } from '@/i18n';
import { LRM } from '@/i18n/text';
import { ask } from '@/lib/ask';
import { router } from '@/lib/navigation';
import type { AdminStatsRecord } from '@/lib/records';
import { ConsolePage } from '../../common/ConsolePage';
import {
  Row,
  SafeScrollView,
  ScreenAwaited,
  Section,
  Txt,
  useFailureNotice,
  useLoad,
} from '../../kit';
import { radius, useInterfaceScale, useTheme } from '../../kit/look/theme';
import { figureWidth } from '../../kit/text/figure-width';

/** The platform's figures, updated while the screen is open. */
export const AdminStats = () => (
  <ConsolePage title={t('settings.statisticsSettings')}>
    <Stats />
  </ConsolePage>
);

/**
 * Ten seconds, in milliseconds. The note under the tiles is a fixed text that names the interval,
 * so change both together.
 */
const REFRESH_MS = 10_000;

interface Tile {
  title: TextKey;
  /**
   * Also the React key of the tile, so no two entries of TILES may share it.
   */
  value: keyof AdminStatsRecord;
  /** A second figure, in a sentence. */
  hint?: readonly [text: TextKey, value: keyof AdminStatsRecord];
  /** It is about this moment, not the day. */
  isLive?: boolean;
}

const TILES: readonly Tile[] = [
  { title: 'admin.onlineNowStats', value: 'online_now', isLive: true },
  { title: 'admin.activeVoiceRoomsStats', value: 'live_rooms', isLive: true },
  {
    title: 'admin.usersActiveTodayStats',
    value: 'active_today',
    hint: ['admin.inTheLast7DaysStats', 'active_week'],
  },
  {
    title: 'admin.joinsTodayStats',
    value: 'joins_today',
    hint: ['admin.byPeopleStats', 'joiners_today'],
  },
  {
    title: 'admin.totalUsersStats',
    value: 'users',
    hint: ['admin.newUsersTodayStats', 'users_today'],
  },
  { title: 'chats.groupsChats', value: 'groups' },
  {
    title: 'chats.channelsChats',
    value: 'channels',
    hint: ['admin.newCommunitiesTodayStats', 'communities_today'],
  },
  {
    title: 'admin.deviceSwitchesTodayStats',
    value: 'device_switches_today',
    hint: ['admin.switchbacksBlockedStats', 'device_blocked_today'],
  },
];

function Stats() {
  const { loaded, reload } = useLoad('stats', () => ask('GET /admin/stats'), {
    every: REFRESH_MS,
    untilDenied: true,
  });
  // The hooks run before the early return below, so their order stays the same when the state goes
  // from loading to ready.
  useFailureNotice(loaded);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  const stats = loaded.value;
  return (
    <SafeScrollView>
      <View style={styles.tiles}>
        {TILES.map((tile) => (
          <StatTile key={tile.value} tile={tile} stats={stats} />
        ))}
      </View>
      <Section>
        <Row
          icon="shield"
          title={t('admin.deviceSwitchHistoryStats')}
          sub={t('admin.seeWhoSwitchedDevicesAndWhoCouldntStats')}
          onPress={() => router.push('/admin/devices')}
        />
      </Section>
      <Txt size={13} dim={3} center style={styles.note}>
        {t('admin.refreshesEvery10SecondsStats')}
      </Txt>
    </SafeScrollView>
  );
}

/** Null if the server doesn't count it. */
const figure = (value: number | undefined): string | null =>
  typeof value === 'number' ? LRM + formatNumber(value) : null;

function StatTile({ tile, stats }: { tile: Tile; stats: AdminStatsRecord }) {
  const theme = useTheme();
  const scale = useInterfaceScale();
  const { title, value, hint, isLive = false } = tile;
  // A count of 0 is a number and shows as 0; only a missing one becomes the dash. A missing second
  // figure drops its whole line instead.
  const shown = figure(stats[value]) ?? '–';
  const more = hint ? figure(stats[hint[1]]) : null;
  // Makes room for the whole figure at the user's interface scale, plus the padding on both sides,
  // 2 * 14 = 28. The text below must use the same FIGURE, or the measured width no longer fits it.
  const minWidth = figureWidth(shown, FIGURE * scale) + 2 * PADDING;
  return (
    <View style={[styles.tile, { minWidth, backgroundColor: theme.surface }]}>
      <View style={styles.head}>
        {isLive && <View style={styles.live} />}
        <Txt size={13} dim={2} style={styles.title}>
          {t(title)}
        </Txt>
      </View>
      <Txt w="bold" size={FIGURE}>
        {shown}
      </Txt>
      {hint && more !== null && (
        <Txt size={12.5} dim={3}>
          {t(hint[0], { arg1: more })}
        </Txt>
      )}
    </View>
  );
}

const FIGURE = 26;
const PADDING = 14;

/**
 * Two tiles of 47% leave 6% of the row for the gap, so a third moves to the next row. A large
 * minWidth can leave a tile alone in its row, and flexGrow then fills the space.
 */
const styles = StyleSheet.create({
  tiles: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, padding: 12 },
  tile: { flexGrow: 1, flexBasis: '47%', borderRadius: radius.l, padding: PADDING, gap: 2 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 6 },
  live: { width: 8, height: 8, borderRadius: 4, backgroundColor: '#2EAD5B' },
  title: { flex: 1 },
  note: { marginTop: 14, marginHorizontal: 18 },
});
