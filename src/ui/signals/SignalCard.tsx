import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { SignalRecord } from '@/lib/records';
import { LeftToRight, Txt } from '@/ui/kit';
import { LRM, useTheme } from '@/ui/theme';

const BUY = '#1E9E5A';
const SELL = '#D64541';

const TARGETS = ['signal.target1New', 'signal.target2New', 'signal.target3New'] as const;

interface SignalCardProps {
  s: SignalRecord;
  chatId: string;
  /** Drawn beside the card itself, for a moment: nothing in it moves. */
  isCopy: boolean;
}

/** A trading signal to read: side, symbol and levels. */
export function SignalCard({ s }: SignalCardProps) {
  const theme = useTheme();
  const level = (price: number) => LRM + price.toFixed(s.digits);
  const rows: [label: string, price: string, colour: string][] = [
    [t('Signal.entrySignal'), level(s.entry), theme.ink],
    ...s.tps.map((price, index): [string, string, string] => [
      t(TARGETS[index] ?? TARGETS[2]),
      level(price),
      BUY,
    ]),
    [t('signal.stopLossNew'), level(s.sl), SELL],
  ];
  return (
    <View style={styles.card}>
      <LeftToRight style={styles.row}>
        <View style={[styles.side, { backgroundColor: s.side === 'buy' ? BUY : SELL }]}>
          <Txt w="bold" size={12} color="#fff">
            {t(s.side === 'buy' ? 'chat.signals.buyId' : 'chat.signals.sellId')}
          </Txt>
        </View>
        <Txt w="bold" size={16}>
          {s.symbol}
        </Txt>
      </LeftToRight>
      {rows.map(([label, price, colour]) => (
        <View key={label} style={[styles.row, styles.apart]}>
          <Txt size={14} color={colour}>
            {label}
          </Txt>
          <Txt w="bold" size={14}>
            {price}
          </Txt>
        </View>
      ))}
      {!!s.note && (
        <Txt size={14} textFlow="content">
          {s.note}
        </Txt>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: 250, maxWidth: '100%', gap: 4 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  apart: { justifyContent: 'space-between' },
  side: { borderRadius: 6, paddingHorizontal: 8 },
});
