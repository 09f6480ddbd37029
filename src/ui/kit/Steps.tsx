import { StyleSheet, View } from 'react-native';
import { Press } from './buttons/Press';
import { chosenByArrows, walkedByArrows } from './focus/arrow-keys';
import { underWhite } from './look/fills';
import { useTheme } from './look/theme';
import { Txt } from './text/Txt';

export interface StepsProps<Value> {
  values: readonly Value[];
  /** Undefined until it is known. */
  value: Value | undefined;
  onChange: (value: Value) => void;
  label: (value: Value) => string;
  /** The name of the choice, for screen readers. */
  accessibilityLabel: string;
  /** Choosing acts at once, such as by saving. Arrow keys then move the focus without choosing. */
  actsAtOnce?: boolean;
  /** Side by side, equally wide. */
  evenly?: boolean;
  /** Ignores presses for a moment. The focus stays where it is. */
  disabled?: boolean;
}

/** A choice of one value from a few. */
export function Steps<Value extends string | number | boolean | null>({
  values,
  value,
  onChange,
  label,
  accessibilityLabel,
  actsAtOnce,
  evenly,
  disabled,
}: StepsProps<Value>) {
  const theme = useTheme();
  return (
    <View
      {...(actsAtOnce ? walkedByArrows : chosenByArrows)}
      accessibilityRole="radiogroup"
      accessibilityLabel={accessibilityLabel}
      style={[styles.steps, evenly && styles.evenly, { backgroundColor: theme.surface }]}
    >
      {values.map((one) => {
        const isChosen = one === value;
        return (
          <Press
            key={String(one)}
            haptic={false}
            accessibilityRole="radio"
            accessibilityLabel={label(one)}
            accessibilityState={{ checked: isChosen, disabled }}
            onPress={disabled ? undefined : () => onChange(one)}
            style={[
              styles.step,
              evenly && styles.even,
              disabled && styles.resting,
              { backgroundColor: isChosen ? underWhite(theme, theme.accent) : theme.surface2 },
            ]}
          >
            <Txt w="bold" size={13.5} center color={isChosen ? theme.accentInk : theme.ink2}>
              {label(one)}
            </Txt>
          </Press>
        );
      })}
    </View>
  );
}

const styles = StyleSheet.create({
  steps: {
    flexDirection: 'row',
    flexWrap: 'wrap',
    gap: 6,
    paddingHorizontal: 16,
    paddingVertical: 12,
  },
  evenly: { flexWrap: 'nowrap' },
  even: { flex: 1, paddingHorizontal: 6, paddingVertical: 4 },
  resting: { opacity: 0.45 },
  step: {
    minWidth: 46,
    minHeight: 44,
    borderRadius: 10,
    paddingHorizontal: 10,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
