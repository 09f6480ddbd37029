/*
 * Builds the rows for a form's targets and its stop, and shows what each comes to. Edits go up: a
 * field's partial change is merged into a new targets array or stop, which is handed to change.
 * Results come down in signal, and are absent while that is null. The stop is a field or, if
 * derivesStop says so, a calculated result that can't be edited.
 */
import { StyleSheet, View } from 'react-native';
import { dataDirection, t } from '@/i18n';
import { LRM } from '@/i18n/text';
import type { SignalRecord } from '@/lib/records';
import { MOST_TARGETS, priceText } from '@/lib/signal';
import { AddButton, Caption, legible, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { LevelField } from './LevelField';
import {
  derivesStop,
  placeAmongTargets,
  ratioOf,
  type SignalForm,
  type TargetRow,
  withTarget,
} from './signal-form';
import { BUY, distanceText, SELL, TARGETS } from './SignalCard';

interface LevelFieldsProps {
  form: SignalForm;
  /** The signal that the form makes so far. */
  signal: SignalRecord | null;
  /**
   * Takes whole top-level parts of the form, so changes within a target or the stop must be merged
   * before the call.
   */
  change: (part: Partial<SignalForm>) => void;
}

/** Fields for the targets and the stop, each with the resulting price and distance. */
export function LevelFields({ form, signal, change }: LevelFieldsProps) {
  const { targets, stop } = form;
  const digits = signal?.digits ?? 2;

  // A row's index in the form needn't be its index in the signal. placeAmongTargets gives the
  // latter, which serves for both tps and tp_pcts.
  const targetResult = (id: number) => {
    const place = placeAmongTargets(form, id);
    const price = signal?.tps[place];
    // Covers a missing signal as well as a place without a price.
    if (price === undefined) return null;
    return (
      <Result color={BUY}>
        {resultText(priceText(price, digits), distanceText(signal?.tp_pcts[place] ?? 0))}
      </Result>
    );
  };
  // The stop's distance is negated before it is formatted: an sl_pct of 2 goes in as -2, while a
  // target's percentage goes in unchanged.
  const stopResult =
    signal && resultText(priceText(signal.sl, digits), distanceText(-signal.sl_pct));

  // Finds the row by id, as indexes shift when a row is removed. The other rows are passed on as
  // the same objects.
  const changeTarget = (id: number, part: Partial<TargetRow>) =>
    change({ targets: targets.map((row) => (row.id === id ? { ...row, ...part } : row)) });

  // Labels go by position, so removing the first target gives its label to the next; a row past
  // the end of TARGETS takes the third label. The key is the id, so each field stays with its row.
  // A single remaining target gets no onRemove, which keeps the list from becoming empty, and the
  // add button goes once MOST_TARGETS is reached.
  return (
    <>
      <Caption>{t('signal.targetsNew')}</Caption>
      {targets.map((row, index) => (
        <LevelField
          key={row.id}
          label={t(TARGETS[index] ?? TARGETS[2])}
          level={row}
          onChange={(part) => changeTarget(row.id, part)}
          onRemove={
            targets.length > 1
              ? () => change({ targets: targets.filter(({ id }) => id !== row.id) })
              : undefined
          }
          result={targetResult(row.id)}
        />
      ))}
      {targets.length < MOST_TARGETS && (
        <AddButton title={t('signal.addTargetNew')} onPress={() => change(withTarget(form))} />
      )}

      <Caption>{t('signal.stopLossNew')}</Caption>
      {derivesStop(form) ? (
        <View>
          <Result color={SELL}>{stopResult ?? '—'}</Result>
          <Txt size={12.5} dim={2}>
            {t('signal.calculatedFromTheFirstTargetAndTheNew', { LRM, ratio: ratioOf(form) ?? 0 })}
          </Txt>
        </View>
      ) : (
        <LevelField
          label={t('signal.stopNew')}
          level={stop}
          onChange={(part) => change({ stop: { ...stop, ...part } })}
          result={stopResult && <Result color={SELL}>{stopResult}</Result>}
        />
      )}
    </>
  );
}

const resultText = (price: string, distance: string): string => `${price}  ·  ${distance}`;

/**
 * Passes the colour through legible together with the theme's background, so the shade can differ
 * between themes.
 */
function Result({ color, children }: { color: string; children: string }) {
  const theme = useTheme();
  return (
    <Txt w="bold" size={13.5} color={legible(color, theme.bg)} style={styles.result}>
      {children}
    </Txt>
  );
}

/**
 * Prices and distances follow dataDirection, whatever the direction of the words around them.
 */
const styles = StyleSheet.create({
  result: { writingDirection: dataDirection },
});
