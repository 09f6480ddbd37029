/*
 * Draws one option of a radio group as a pressable row.
 */
import { StyleSheet } from 'react-native';
import { Press, RadioRing, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

interface RadioProps {
  label: string;
  isSelected: boolean;
  disabled: boolean;
  onPress: () => void;
}

/**
 * Holds no state: a press only calls `onPress`, and the row looks chosen once the parent passes
 * `isSelected`. Accessibility services get the state as both checked and selected; the eye gets it
 * from the ring, the weight and the background.
 */
export function Radio({ label, isSelected, disabled, onPress }: RadioProps) {
  const theme = useTheme();
  return (
    <Press
      haptic={false}
      accessibilityRole="radio"
      accessibilityState={{ checked: isSelected, selected: isSelected }}
      accessibilityLabel={label}
      disabled={disabled}
      onPress={onPress}
      style={[styles.row, { backgroundColor: isSelected ? theme.accentSoft : theme.surface2 }]}
    >
      <RadioRing isOn={isSelected} />
      <Txt w={isSelected ? 'bold' : 'regular'} style={styles.label}>
        {label}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    borderRadius: 9,
    paddingHorizontal: 12,
    paddingVertical: 8,
  },
  label: { flex: 1, minWidth: 0 },
});
