import { StyleSheet, View } from 'react-native';
import { Icon } from '../kit';

/** Marks the right answer of a quiz. */
export const CORRECT = '#3FA34D';

/** The round mark of an option: filled when it is chosen. */
export function Tick({ isOn, color, ring }: { isOn: boolean; color: string; ring: string }) {
  return (
    <View
      style={[
        styles.tick,
        isOn
          ? { backgroundColor: color, borderColor: color }
          : [styles.empty, { borderColor: ring }],
      ]}
    >
      {isOn && <Icon name="check" size={14} color="#fff" width={3} />}
    </View>
  );
}

const styles = StyleSheet.create({
  tick: {
    width: 22,
    height: 22,
    borderRadius: 11,
    borderWidth: 1.5,
    alignItems: 'center',
    justifyContent: 'center',
  },
  empty: { opacity: 0.6 },
});
