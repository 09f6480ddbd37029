import { ActivityIndicator, StyleSheet, View, type ViewProps } from 'react-native';
import { Press } from '../buttons/Press';
import { chosenByArrows, walkedByArrows } from '../focus/arrow-keys';
import { underWhite } from '../look/fills';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';

interface ChipProps {
  children: string;
  /** A second line. */
  sub?: string;
  /** Set for a chip that can be chosen. Without it, the chip is a plain button. */
  isOn?: boolean;
  /** A checkbox, not a radio button: others can be chosen with it. */
  isOneOfMany?: boolean;
  /** Drawn as a warning while it is on. */
  isWarning?: boolean;
  /** As wide as its neighbours in the row. */
  isEqual?: boolean;
  /** It is being saved. */
  isBusy?: boolean;
  onPress: () => void;
  onLayout?: ViewProps['onLayout'];
}

/** Radio chips belong in a `ChipChoice`, or in another view with the role "radiogroup". */
export function Chip(props: ChipProps) {
  const {
    children,
    sub,
    isOn,
    isOneOfMany,
    isWarning,
    isEqual,
    isBusy = false,
    onPress,
    onLayout,
  } = props;
  const theme = useTheme();
  const ink = isOn ? theme.accentInk : theme.ink;
  const shown = isBusy ? 'transparent' : ink; // transparent, so that the chip keeps its width
  const fill = underWhite(theme, isWarning ? theme.danger : theme.accent);
  const isChoice = isOn !== undefined;
  return (
    <Press
      accessibilityRole={!isChoice ? 'button' : isOneOfMany ? 'checkbox' : 'radio'}
      accessibilityState={isChoice ? { checked: isOn, busy: isBusy } : undefined}
      haptic={!isChoice}
      onPress={onPress}
      onLayout={onLayout}
      style={[
        styles.chip,
        isEqual && styles.equal,
        isOn
          ? { backgroundColor: fill, borderColor: fill }
          : { backgroundColor: theme.surface, borderColor: theme.line },
      ]}
    >
      <Txt w="bold" size={14} color={shown} center>
        {children}
      </Txt>
      {sub !== undefined && (
        <Txt size={12.5} color={shown} center>
          {sub}
        </Txt>
      )}
      {isBusy && <ActivityIndicator color={ink} size="small" style={StyleSheet.absoluteFill} />}
    </Press>
  );
}

interface ChipChoiceProps<Value> {
  /** The name of the choice, for screen readers. */
  label: string;
  options: readonly (readonly [value: Value, text: string])[];
  /** Null when none of them is chosen. */
  value: Value | null;
  /** The value that is drawn as a warning while it is chosen. */
  warning?: Value;
  /** The value that is being saved. */
  saving?: string;
  /** Choosing acts at once, such as by saving. Arrow keys then move the focus without choosing. */
  actsAtOnce?: boolean;
  onChange: (value: Value) => void;
}

/** Chips of which one is chosen. If there may be many, wrap it in a `ChipStrip`, which scrolls. */
export function ChipChoice<Value extends string | number>({
  label,
  options,
  value,
  warning,
  saving,
  actsAtOnce,
  onChange,
}: ChipChoiceProps<Value>) {
  return (
    <View
      {...(actsAtOnce ? walkedByArrows : chosenByArrows)}
      accessibilityRole="radiogroup"
      accessibilityLabel={label}
      style={styles.choice}
    >
      {options.map(([one, text]) => (
        <Chip
          key={one}
          isOn={one === value}
          isWarning={one === warning}
          isBusy={one === saving}
          onPress={() => onChange(one)}
        >
          {text}
        </Chip>
      ))}
    </View>
  );
}

const styles = StyleSheet.create({
  equal: { flex: 1 },
  choice: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  chip: {
    minHeight: 44,
    minWidth: 56,
    maxWidth: '100%',
    justifyContent: 'center',
    borderRadius: 14,
    borderWidth: 1,
    paddingHorizontal: 12,
    paddingVertical: 6,
  },
});
