/*
 * Draws a row with a title and an explanation under it, in one of two forms. As a choice it is a
 * radio button and ends in a ring that shows its state; otherwise it is a plain button and ends in
 * a "next" icon. The selection is held by the caller, and a press only calls onPress.
 */
import { StyleSheet, View } from 'react-native';
import { Press } from '../buttons/Press';
import { Icon } from '../look/Icon';
import type { IconName } from '../look/Pictogram';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';

interface ChoiceProps {
  icon?: IconName;
  title: string;
  sub: string;
  /** Without it the row leads elsewhere. */
  isSelected?: boolean;
  disabled?: boolean;
  onPress: () => void;
}

/** One of several that say what they mean. They stand in a view with the role "radiogroup". */
export function Choice({ icon, title, sub, isSelected, disabled, onPress }: ChoiceProps) {
  const theme = useTheme();
  // False still means a choice, one that isn't selected. Only undefined turns the row into a plain
  // button.
  const isChoice = isSelected !== undefined;
  // With `dim` off, a disabled row ignores presses but keeps its full opacity.
  return (
    <Press
      haptic={false}
      dim={false}
      disabled={disabled}
      accessibilityRole={isChoice ? 'radio' : 'button'}
      accessibilityState={isChoice ? { checked: isSelected, selected: isSelected } : undefined}
      onPress={onPress}
      style={[styles.row, { backgroundColor: theme.surface }]}
    >
      {icon && <Icon name={icon} color={isSelected ? theme.accent : theme.ink2} />}
      <View style={styles.texts}>
        <Txt size={16}>{title}</Txt>
        <Txt size={13} dim={3}>
          {sub}
        </Txt>
      </View>
      {isChoice ? (
        <View
          style={[
            styles.ring,
            isSelected
              ? { borderWidth: 7, borderColor: theme.accent }
              : { borderWidth: 1.5, borderColor: theme.ink3 },
          ]}
        />
      ) : (
        <Icon name="next" size={18} color={theme.ink3} />
      )}
    </Press>
  );
}

/**
 * The ring keeps its 22 in both states, so selecting shifts nothing: the border grows inwards from
 * 1.5 to 7 and leaves a hole of 22 - 14 = 8.
 */
const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 14,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  texts: { flex: 1, minWidth: 0 },
  ring: { width: 22, height: 22, borderRadius: 11 },
});
