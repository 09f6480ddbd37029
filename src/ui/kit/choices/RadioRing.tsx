/*
 * Draws a ring in theme colours, with a dot inside while `isOn`; it handles no press itself.
 */
import { StyleSheet, View } from 'react-native';
import { useTheme } from '../look/theme';

/** The circle of a radio button, filled if it is chosen. */
export function RadioRing({ isOn }: { isOn: boolean }) {
  const theme = useTheme();
  return (
    <View style={[styles.ring, { borderColor: isOn ? theme.accent : theme.ink3 }]}>
      {isOn && <View style={[styles.dot, { backgroundColor: theme.accent }]} />}
    </View>
  );
}

/**
 * Each radius is half its width, which makes circles. The border leaves 20 - 2 * 2 = 16 points
 * inside, where the dot is centred.
 */
const styles = StyleSheet.create({
  ring: {
    width: 20,
    height: 20,
    borderRadius: 10,
    borderWidth: 2,
    alignItems: 'center',
    justifyContent: 'center',
  },
  dot: { width: 9, height: 9, borderRadius: 4.5 },
});
