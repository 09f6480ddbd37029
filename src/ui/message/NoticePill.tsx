/*
 * Centres small white text on a dark, translucent pill; the caller's props are spread last, so
 * they can replace the weight, size and colour set here.
 */
import { StyleSheet, View } from 'react-native';
import { Txt, type TxtProps } from '../kit';
import { useTheme } from '../kit/look/theme';

/** A notice between the messages: a new day, or an event in the chat. */
export function NoticePill(text: TxtProps) {
  // The dark theme changes only the pill's tint, as the text is white in both.
  const { dark } = useTheme();
  return (
    <View style={styles.row}>
      <View style={[styles.pill, dark && styles.night]}>
        <Txt w="bold" size={12} color="#fff" center {...text} />
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  row: { alignItems: 'center', paddingVertical: 7, paddingHorizontal: 24 },
  pill: {
    maxWidth: '100%',
    backgroundColor: 'rgba(20, 30, 40, 0.62)',
    borderRadius: 11,
    paddingHorizontal: 10,
    paddingVertical: 2,
  },
  night: { backgroundColor: 'rgba(0, 0, 0, 0.5)' },
});
