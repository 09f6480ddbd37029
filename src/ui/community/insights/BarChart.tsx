import { StyleSheet, View } from 'react-native';
import { LeftToRight } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** What is counted shows as a low bar also where there is none of it. */
const LEAST = 2;

interface BarChartProps {
  counts: readonly number[];
  /** The count with the tallest bar. It may be one that isn't drawn. */
  most: number;
  height: number;
  /** Whose bar is golden. */
  best?: number | null;
  /** All of it in words, for those who hear it. */
  label: string;
}

/** Time runs from left to right in every language. */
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
