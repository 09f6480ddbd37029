/*
 * Edits one level of a signal: two radio buttons choose between price and percentage, and a text
 * field takes the number. It keeps no state of its own: each press or keystroke goes to the parent
 * as a partial change, and the parent passes the merged level back. The parent also supplies the
 * result shown below the field.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList, percentage } from '@/i18n/format';
import type { SignalLevel } from '@/lib/records';
import { IconButton, Input, NumberNote, Press, Txt, underWhite, chosenByArrows } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import type { LevelText } from './signal-form';

interface LevelFieldProps {
  /**
   * Also names the radio group and the field for screen readers, and is part of the remove
   * button's label, so it should tell this level from its neighbours.
   */
  label: string;
  /**
   * The value is the text as typed, not a number, so that unfinished input such as "1." isn't
   * rewritten under the user's fingers.
   */
  level: LevelText;
  /**
   * Gets just the part that changed, either the mode or the value, and the caller must merge it.
   * Switching a field that holds 5 from price to percentage therefore leaves the 5 in place.
   */
  onChange: (change: Partial<LevelText>) => void;
  /**
   * Without it, the level has no remove button.
   */
  onRemove?: () => void;
  /** The resulting price and distance. */
  result?: ReactNode;
}

/** Placeholder of an empty price field. */
export const NO_PRICE = formatNumber(0, { minimumFractionDigits: 2 });

/**
 * Each row holds a mode, the key of its name and the placeholder for an empty field. "as const"
 * keeps the keys as literals, and "satisfies" has the compiler check that each first item is a
 * mode that a signal knows.
 */
const MODES = [
  ['price', 'signal.priceNew', NO_PRICE],
  ['pct', 'admin.percentagePricing', percentage(0, { precision: 1 })],
] as const satisfies readonly (readonly [SignalLevel['mode'], ...string[]])[];

/** A stop or a target: a price, or how far from the entry it lies. */
export function LevelField({ label, level, onChange, onRemove, result }: LevelFieldProps) {
  const theme = useTheme();
  return (
    <View style={styles.level}>
      <View style={styles.line}>
        <Txt w="bold" size={14} style={styles.label}>
          {label}
        </Txt>
        <View
          {...chosenByArrows}
          accessibilityRole="radiogroup"
          accessibilityLabel={label}
          style={[styles.modes, { borderColor: theme.line, backgroundColor: theme.surface }]}
        >
          {MODES.map(([mode, name]) => {
            // Exactly the mode in the level is checked, so a press shows only after the parent has
            // passed the change back.
            const isOn = mode === level.mode;
            return (
              <Press
                key={mode}
                haptic={false}
                accessibilityRole="radio"
                accessibilityState={{ checked: isOn }}
                onPress={() => onChange({ mode })}
                style={[styles.mode, isOn && { backgroundColor: underWhite(theme, theme.accent) }]}
              >
                <Txt w="bold" size={13} center color={isOn ? theme.accentInk : theme.ink2}>
                  {t(name)}
                </Txt>
              </Press>
            );
          })}
        </View>
        <View style={styles.value}>
          <Input
            ltr
            keyboardType="decimal-pad"
            accessibilityLabel={label}
            placeholder={MODES.find(([mode]) => mode === level.mode)?.[2]}
            value={level.value}
            onChangeText={(value) => onChange({ value })}
            style={styles.field}
          />
          {onRemove && (
            <IconButton
              icon="close"
              label={commaList([t('EmojiGifPanel.removeEmojigifpanel'), label])}
              size={18}
              color={theme.ink2}
              onPress={onRemove}
            />
          )}
        </View>
      </View>
      <NumberNote text={level.value} kind="exact" />
      {result}
    </View>
  );
}

/**
 * The line wraps: where the label and the modes leave less than the 150 that the value asks for,
 * it moves to a line of its own. There, minWidth 0 lets the field shrink to make room for the
 * remove button.
 */
const styles = StyleSheet.create({
  level: { gap: 4 },
  line: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', gap: 8 },
  label: { flexGrow: 1 },
  modes: { flexDirection: 'row', borderWidth: 1, borderRadius: radius.m, overflow: 'hidden' },
  mode: { minHeight: 42, justifyContent: 'center', paddingHorizontal: 12, paddingVertical: 4 },
  value: { flexGrow: 1, flexBasis: 150, flexDirection: 'row', alignItems: 'center', gap: 4 },
  field: { flex: 1, minWidth: 0 },
});
