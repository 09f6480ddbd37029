import { StyleSheet, View } from 'react-native';
import { Press, Txt } from '../kit';
import { useTheme } from '../theme';

interface RadioProps {
  label: string;
  isSelected: boolean;
  disabled: boolean;
  onPress: () => void;
}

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
      <View style={[styles.ring, { borderColor: isSelected ? theme.accent : theme.ink3 }]}>
        {isSelected && <View style={[styles.dot, { backgroundColor: theme.accent }]} />}
      </View>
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
  ring: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 9, height: 9, borderRadius: 4.5 },
  label: { flex: 1, minWidth: 0 },
});
