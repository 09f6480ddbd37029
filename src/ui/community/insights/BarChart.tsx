import { StyleSheet, View } from 'react-native';
import { LeftToRight } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** The height of the bar for a count of 0. */
const LEAST = 2;

interface BarChartProps {
  counts: readonly number[];
  /** The count that has the full height. It may be one that isn't shown. */
  most: number;
  height: number;
  /** The index of the golden bar. */
  best?: number | null;
  /** The whole chart in words, for screen readers. */
  label: string;
}

/** Shows time from left to right in every language. */
export function BarChart({ counts, most, height, best, label }: BarChartProps) {
  const theme = useTheme();
  const colourOf = (count: number, index: number) =>
    count === 0 ? theme.surface2 : index === best ? theme.gold : theme.accent;
  return (
    <LeftToRight>
      <View
        accessible
        accessibilityRole="image"
        accessibilityLabel={label}
        style={[styles.chart, { height }]}
      >
        {counts.map((count, index) => (
          <View
            key={index}
            style={[
              styles.bar,
              {
                height: Math.max(LEAST, (height * count) / Math.max(1, most)),
                backgroundColor: colourOf(count, index),
              },
            ]}
          />
        ))}
      </View>
    </LeftToRight>
  );
}

const styles = StyleSheet.create({
  chart: { flexDirection: 'row', alignItems: 'flex-end', gap: 2 },
  bar: { flex: 1, borderRadius: 2 },
});
