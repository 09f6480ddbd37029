import { memo } from 'react';
import { Dimensions, StyleSheet, View } from 'react-native';
import { dataDirection, t } from '@/i18n';
import { commaList, percentage } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { SignalRecord } from '@/lib/records';
import { priceText, SIDE_AR, STATUS_AR, statusName } from '@/lib/signal';
import { bubbleColours } from '../common/bubble-colours';
import { openScreen } from '../common/open-screen';
import { Icon, legible, Press, Sentence, Txt } from '../kit';
import { type Theme, useTheme } from '../kit/look/theme';

export { STATUS_AR };

/** Of the buying side, and of what was won. */
export const BUY = '#1E9E5A';
/** Of the selling side, and of what was lost. */
export const SELL = '#D64541';

export const TARGETS = ['signal.target1New', 'signal.target2New', 'signal.target3New'] as const;

const REACHED = ['tp1', 'tp2', 'tp3'] as const;

/** How far a price is from the entry, in percent. Positive values are gains. */
export const distanceText = (percent: number): string =>
  percentage(percent, { showPositive: true, precision: 2 });

interface SignalCardProps {
  s: SignalRecord;
  /** Absent where there is no chat yet. */
  chatId?: string;
  /** The signal is still being written, so it has no state. */
  preview?: boolean;
  /** It stands in one of the user's own bubbles. */
  mine?: boolean;
}

/** A trading signal: what to trade, at which prices, and what became of it. */
export const SignalCard = memo(function SignalCard({ s, chatId, preview, mine }: SignalCardProps) {
  const theme = useTheme();
  const { background, ink } = bubbleColours(theme, !!mine, false);
  const on = (colour: string) => legible(colour, background);
  const quiet = mine ? { color: ink, style: styles.quiet } : { color: theme.ink2 };
  const link = on(mine ? theme.mineLink : theme.accent);
  const status = on(statusColour(s, theme));
  const ratio = s.rr !== null && s.rr !== 0 && t('Signal.riskRewardRatio1', { LRM, rr: s.rr });

  return (
    <View style={styles.card}>
      <Sentence says={commaList([SIDE_AR[s.side], s.symbol, ratio])} style={styles.header}>
        <Txt
          w="bold"
          size={12.5}
          color="#fff"
          style={[
            styles.side,
            { backgroundColor: legible(s.side === 'buy' ? BUY : SELL, '#ffffff') },
          ]}
        >
          {SIDE_AR[s.side]}
        </Txt>
        <Txt w="bold" size={16.5} color={ink} style={styles.words}>
          {s.symbol}
        </Txt>
        {ratio !== false && (
          <Txt size={12} {...quiet}>
            {ratio}
          </Txt>
        )}
      </Sentence>
      <View style={styles.levels}>
        <Level
          label={t(s.order === 'limit' ? 'Signal.pendingEntrySignal' : 'Signal.entrySignal')}
          price={priceText(s.entry, s.digits)}
          ink={ink}
        />
        {s.tps.map((target, index) => (
          <Level
            key={index}
            label={t(TARGETS[index] ?? TARGETS[2])}
            price={priceText(target, s.digits)}
            distance={distanceText(s.tp_pcts[index] ?? 0)}
            hit={hitsOf(s) > index ? STATUS_AR[REACHED[index] ?? 'tp3'] : undefined}
            colour={on(BUY)}
            ink={ink}
          />
        ))}
        <Level
          label={t(s.be ? 'Signal.stopLossAtEntryPriceSignal' : 'signal.stopLossNew')}
          price={priceText(s.sl, s.digits)}
          distance={s.be ? undefined : distanceText(-s.sl_pct)}
          hit={s.status === 'sl' ? STATUS_AR.sl : undefined}
          colour={on(SELL)}
          ink={ink}
        />
      </View>
      {!preview && (
        <View style={styles.line}>
          <View style={[styles.dot, { backgroundColor: status }]} />
          <Txt w="bold" size={13.5} color={status} style={styles.words}>
            {statusName(s.status)}
          </Txt>
        </View>
      )}
      {!!s.status_note && (
        <Txt size={13.5} textFlow="content" {...quiet}>
          {s.status_note}
        </Txt>
      )}
      {!!s.note && (
        <Txt size={14.5} color={ink} textFlow="content">
          {s.note}
        </Txt>
      )}
      <Txt size={11.5} {...quiet}>
        {t('Signal.forInformationalPurposesOnlyThisIsNotSignal')}
      </Txt>
      {chatId !== undefined && !preview && (
        <Press
          onPress={() => openScreen('chat/signals', chatId)}
          style={[styles.line, styles.history]}
        >
          <Icon name="chart" size={17} color={link} />
          <Txt w="bold" size={13} color={link} style={styles.words}>
            {t('Signal.signalHistoryAndSuccessRateSignal')}
          </Txt>
        </Press>
      )}
    </View>
  );
});

/** How many targets were reached. */
const hitsOf = ({ status }: SignalRecord): number =>
  status.startsWith('tp') ? Number(status.slice(2)) : 0;

function statusColour(s: SignalRecord, theme: Theme): string {
  if (s.status === 'sl') return SELL;
  if (hitsOf(s) > 0) return BUY;
  return s.status === 'open' ? theme.accent : theme.ink3;
}

interface LevelProps {
  label: string;
  price: string;
  /** From the entry, in percent; the entry has none. */
  distance?: string;
  /** Text for a price that was reached. */
  hit?: string;
  colour?: string;
  ink: string;
}

/** One price. Where a line is too short for all of it, the numbers go below the label. */
function Level({ label, price, distance, hit, colour, ink }: LevelProps) {
  const says = commaList([label, price, distance, hit]);
  return (
    <Sentence says={says} style={styles.level}>
      <View style={styles.check}>
        {hit !== undefined && <Icon name="check" size={15} color={colour} width={3} />}
      </View>
      <Txt size={14} color={ink} style={styles.label}>
        {label}
      </Txt>
      <View style={styles.numbers}>
        {distance !== undefined && (
          <Txt size={12.5} color={colour} style={styles.number}>
            {distance}
          </Txt>
        )}
        <Txt
          w={colour === undefined ? 'bold' : 'regular'}
          size={14}
          color={ink}
          numberOfLines={1}
          selectable
          style={[styles.number, styles.price]}
        >
          {price}
        </Txt>
      </View>
    </Sentence>
  );
}

export const SIGNAL_WIDTH = Math.min(300, Math.round(0.76 * Dimensions.get('window').width) - 28);

const styles = StyleSheet.create({
  card: { width: SIGNAL_WIDTH, maxWidth: '100%', gap: 6 },
  quiet: { opacity: 0.7 },
  header: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
  side: { borderRadius: 6, paddingHorizontal: 8, overflow: 'hidden' },
  levels: {
    borderTopWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(128,128,128,0.5)',
    paddingTop: 4,
  },
  level: {
    minHeight: 28,
    flexDirection: 'row',
    flexWrap: 'wrap',
    alignItems: 'center',
    columnGap: 4,
  },
  check: { width: 16 },
  label: { flexShrink: 1 },
  numbers: {
    marginStart: 'auto',
    flexShrink: 1,
    flexDirection: 'row',
    flexWrap: 'wrap',
    justifyContent: 'flex-end',
    alignItems: 'baseline',
    columnGap: 10,
  },
  number: { writingDirection: dataDirection, fontVariant: ['tabular-nums'] },
  price: { minWidth: 74 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 7 },
  dot: { width: 8, height: 8, borderRadius: 4 },
  words: { flexShrink: 1, minWidth: 0 },
  history: { minHeight: 44 },
});
