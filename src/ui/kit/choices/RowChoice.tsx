import type { ReactElement } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { Press } from '../buttons/Press';
import { chosenByArrows, walkedByArrows } from '../focus/arrow-keys';
import { Lines } from '../lists/Row';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';
import { RadioRing } from './RadioRing';

export interface RowOption<Value> {
  value: Value;
  title: string;
  sub?: string;
  icon?: IconName;
  /** In place of an icon. */
  picture?: ReactElement;
}

interface RowChoiceProps<Value> {
  /** The name of the choice, for screen readers. */
  label: string;
  options: readonly RowOption<Value>[];
  /** Null when none of them is chosen. */
  value: Value | null;
  disabled?: boolean;
  isSaving?: (value: Value) => boolean;
  /** Choosing acts at once, such as by saving. Arrow keys then move the focus without choosing. */
  actsAtOnce?: boolean;
  /** Also called when the chosen row is pressed again. */
  onChange: (value: Value) => void;
}

/** Rows of which one is chosen. For options of one word or number, use `ChipChoice`. */
export function RowChoice<Value extends string | number>({
  label,
  options,
  value,
  disabled,
  isSaving,
  actsAtOnce,
  onChange,
}: RowChoiceProps<Value>) {
  return (
    <View
      {...(actsAtOnce ? walkedByArrows : chosenByArrows)}
      accessibilityRole="radiogroup"
      accessibilityLabel={label}
    >
      <Lines
        rows={options.map((option) => ({
          key: String(option.value),
          part: (
            <Option
              {...option}
              isChosen={option.value === value}
              isSaving={isSaving?.(option.value)}
              disabled={disabled}
              onPress={() => onChange(option.value)}
            />
          ),
        }))}
      />
    </View>
  );
}

interface OptionProps extends Omit<RowOption<unknown>, 'value'> {
  isChosen: boolean;
  isSaving?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

function Option({
  title,
  sub,
  icon,
  picture,
  isChosen,
  isSaving = false,
  disabled,
  onPress,
}: OptionProps) {
  const theme = useTheme();
  return (
    <Press
      haptic={false}
      dim={false}
      disabled={disabled}
      accessibilityRole="radio"
      accessibilityState={{ checked: isChosen, busy: isSaving }}
      onPress={onPress}
      style={[styles.row, { backgroundColor: theme.surface }]}
    >
      {picture ?? (icon && <Icon name={icon} color={isChosen ? theme.accent : theme.ink2} />)}
      <View style={styles.texts}>
        <Txt size={16}>{title}</Txt>
        {sub ? (
          <Txt size={13} dim={3}>
            {sub}
          </Txt>
        ) : null}
      </View>
      <View style={styles.end}>
        {isSaving ? <ActivityIndicator size="small" /> : <RadioRing isOn={isChosen} />}
      </View>
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 52,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
  end: { width: 20, alignItems: 'center' },
});
