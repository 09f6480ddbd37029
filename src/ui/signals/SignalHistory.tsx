import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, dateTime, joinFacts, labelled, percentage } from '@/i18n/format';
import { ask } from '@/lib/ask';
import type { SignalStatsRecord } from '@/lib/records';
import { SIDE_AR, statusName } from '@/lib/signal';
import { CommunityPage } from '../common/CommunityPage';
import {
  Hint,
  legible,
  SafeScrollView,
  Section,
  Sentence,
  ScreenAwaited,
  Txt,
  useLoad,
} from '../kit';
import { type Theme, useTheme } from '../kit/look/theme';
import { BUY, distanceText, SELL } from './SignalCard';

/** Results of a community's signals, computed by the server. They stay if a reload fails. */
export const SignalHistory = ({ id }: { id: string }) => (
  <CommunityPage id={id} title={t('chat.info.signalHistoryId')} may={({ isMember }) => isMember}>
    {() => <LoadedStats chatId={id} />}
  </CommunityPage>
);

function LoadedStats({ chatId }: { chatId: string }) {
  const { loaded, reload } = useLoad(chatId, () =>
    ask('GET /chats/:id/signal-stats', { id: chatId }),
  );
  return loaded.kind === 'ready' ? (
    <Stats stats={loaded.value} />
  ) : (
    <ScreenAwaited loaded={loaded} retry={reload} />
  );
}

const resultColour = (percent: number, theme: Theme): string =>
  percent === 0 ? theme.ink2 : legible(percent > 0 ? BUY : SELL, theme.surface);

function counted(n: number): string {
  if (n === 1) return t('chat.signals.1Signal');
  if (n === 2) return t('chat.signals.2SignalsId');
  return t(n <= 10 ? 'chat.signals.signalsId' : 'chat.signals.signals', { n });
}

function Stats({ stats }: { stats: SignalStatsRecord }) {
  const theme = useTheme();
  const { recent } = stats;
  return (
    <SafeScrollView tabIndex={0}>
      <Summary stats={stats} />
      <View style={styles.cells}>
        <Cell
          label={t('chat.signals.reachedATargetId')}
          value={stats.wins}
          color={legible(BUY, theme.surface)}
        />
        <Cell
          label={t('chat.signals.hitTheStopLossId')}
          value={stats.losses}
          color={legible(SELL, theme.surface)}
        />
        <Cell label={t('chat.signals.openId')} value={stats.open} />
        <Cell label={t('chat.signals.closedOrCanceledId')} value={stats.closed + stats.cancelled} />
      </View>
      <Section title={t('chat.signals.latestSignalsId')}>
        {recent.length === 0 ? (
          <Txt dim={2} style={styles.none}>
            {t('chat.signals.noSignalsPostedYetId')}
          </Txt>
        ) : (
          recent.map((signal) => <Recent key={signal.seq} signal={signal} />)
        )}
      </Section>
      <Hint>{t('chat.signals.resultsAreBasedOnUpdatesFromCommunityId')}</Hint>
    </SafeScrollView>
  );
}

function Summary({ stats }: { stats: SignalStatsRecord }) {
  const theme = useTheme();
  const resolved = stats.wins + stats.losses;
  return (
    <View style={[styles.summary, { backgroundColor: theme.surface, borderColor: theme.line }]}>
      <View style={styles.rate}>
        <Txt size={13} dim={2}>
          {t('chat.signals.successRateId')}
        </Txt>
        <Txt w="bold" size={stats.win_rate === null ? 20 : 34}>
          {stats.win_rate === null ? t('chat.signals.noDataYet') : percentage(stats.win_rate)}
        </Txt>
        <Txt size={13} dim={2}>
          {resolved === 0
            ? t('chat.signals.noSignalsResolvedYetId')
            : t('chat.signals.outOfResolvedSignalsId', { arg1: counted(resolved) })}
        </Txt>
      </View>
      <View style={styles.total}>
        <Txt size={13} dim={2}>
          {t('chat.signals.totalResultsId')}
        </Txt>
        <Txt w="bold" size={20} color={resultColour(stats.net_pct, theme)}>
          {distanceText(stats.net_pct)}
        </Txt>
      </View>
    </View>
  );
}

interface CellProps {
  label: string;
  value: number;
  color?: string;
}

function Cell({ label, value, color }: CellProps) {
  const theme = useTheme();
  return (
    <Sentence
      says={labelled(label, value)}
      style={[styles.cell, { backgroundColor: theme.surface, borderColor: theme.line }]}
    >
      <Txt w="bold" size={22} color={color} center>
        {formatNumber(value)}
      </Txt>
      <Txt size={12.5} dim={2} center>
        {label}
      </Txt>
    </Sentence>
  );
}

function Recent({ signal }: { signal: SignalStatsRecord['recent'][number] }) {
  const theme = useTheme();
  const side = signal.side === 'buy' ? 'buy' : 'sell';
  const day = dateTime(signal.at, { day: 'numeric', month: 'short' });
  const what = joinFacts([statusName(signal.status), day]);
  const result = signal.result_pct;
  const outcome = result === null ? t('chat.signals.noDataYet') : distanceText(result);
  return (
    <Sentence says={commaList([SIDE_AR[side], signal.symbol, what, outcome])} style={styles.recent}>
      <View
        style={[styles.side, { backgroundColor: legible(side === 'buy' ? BUY : SELL, '#ffffff') }]}
      >
        <Txt w="bold" size={12.5} color="#fff" center>
          {SIDE_AR[side]}
        </Txt>
        {/* Both badges are as wide as the longer word, so that the symbols are aligned. */}
        <View style={styles.unseen}>
          <Txt w="bold" size={12.5}>
            {SIDE_AR[side === 'buy' ? 'sell' : 'buy']}
          </Txt>
        </View>
      </View>
      <View style={styles.texts}>
        <Txt w="bold">{signal.symbol}</Txt>
        <Txt size={13} dim={2}>
          {what}
        </Txt>
      </View>
      <Txt
        w={result === null ? 'regular' : 'bold'}
        size={result === null ? 12.5 : 15}
        color={result === null ? theme.ink2 : resultColour(result, theme)}
        style={styles.result}
      >
        {outcome}
      </Txt>
    </Sentence>
  );
}

const styles = StyleSheet.create({
  summary: {
    flexDirection: 'row',
    gap: 12,
    padding: 16,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  rate: { flex: 1, gap: 2 },
  total: { maxWidth: '45%', gap: 2, alignItems: 'flex-end' },
  cells: { flexDirection: 'row', flexWrap: 'wrap', gap: 10, padding: 16, paddingBottom: 0 },
  cell: {
    flexGrow: 1,
    flexBasis: '45%',
    minHeight: 76,
    justifyContent: 'center',
    gap: 2,
    padding: 10,
    borderRadius: 12,
    borderWidth: StyleSheet.hairlineWidth,
  },
  none: { padding: 16 },
  recent: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  side: { borderRadius: 6, paddingHorizontal: 8, paddingVertical: 1 },
  unseen: { height: 0, overflow: 'hidden' },
  texts: { flex: 1, minWidth: 0 },
  result: { maxWidth: '36%', textAlign: 'right' },
});
