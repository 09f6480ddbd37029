/*
 * A slider over a fixed list of steps, worked by finger, keyboard or the actions of a screen
 * reader. All three find an index and pass it to `choose`, which limits it to the list and reports
 * that step's value. The slider keeps no value of its own: the knob moves when the parent passes
 * the new `value` back.
 */
import { StyleSheet, View } from 'react-native';
import { isRTL } from '@/i18n';
import { percentage } from '@/i18n/format';
import { Txt, useSlide } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { stepAt } from './step-at';

interface StepSliderProps {
  label: string;
  /** In percent, from the smallest to the largest. */
  steps: readonly number[];
  /**
   * Has to be one of `steps`, since its place is found by equality.
   */
  value: number;
  onChange: (value: number) => void;
}

const KNOB = 20;
const DOT = 7;

export function StepSlider({ label, steps, value, onChange }: StepSliderProps) {
  const theme = useTheme();
  const last = steps.length - 1;
  const current = steps.indexOf(value);
  // Limits the index, so callers may step past either end. With five steps, 5 becomes 4 and -1
  // becomes 0, and `onChange` then gets the end value again.
  const choose = (index: number) => onChange(steps[Math.min(Math.max(index, 0), last)]!);
  // With five steps, a touch at 0.3 of the width gives 0.3 × 4 = 1.2, so index 1. In a
  // right-to-left layout it gives 0.7 × 4 = 2.8, so index 3.
  const [, bar] = useSlide((part) => choose(stepAt(part, steps.length, isRTL)));
  const keys = {
    onKeyDown: (event: KeyboardEvent) => {
      // The steps run from right to left in RTL, so the side arrows swap there. Up and down mean
      // the same in both directions.
      const onward = isRTL ? 'ArrowLeft' : 'ArrowRight';
      const back = isRTL ? 'ArrowRight' : 'ArrowLeft';
      const next = {
        [onward]: current + 1,
        ArrowUp: current + 1,
        [back]: current - 1,
        ArrowDown: current - 1,
        Home: 0,
        End: last,
      }[event.key];
      // Compares with undefined because Home gives 0, which is a valid index. Other keys, such as
      // Tab, keep their usual effect.
      if (next === undefined) return;
      event.preventDefault(); // else the page scrolls
      choose(next);
    },
  };
  // Centres a mark of the given size on its step. For the knob at index 1 of five steps, that is
  // 25% from the start, pulled back by 10. It divides by `last`, so there must be at least two
  // steps.
  const placeOf = (index: number, size: number) => ({
    start: `${(index / last) * 100}%` as const,
    marginStart: -size / 2,
  });
  return (
    <View style={styles.slider}>
      <Txt w="bold" size={22} color={theme.accent} center aria-hidden>
        {percentage(value)}
      </Txt>
      <View
        {...keys}
        {...bar}
        accessible
        tabIndex={0}
        role="slider"
        accessibilityLabel={label}
        aria-valuemin={steps[0]}
        aria-valuemax={steps[last]}
        aria-valuenow={value}
        aria-valuetext={percentage(value)}
        accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
        onAccessibilityAction={({ nativeEvent }) =>
          choose(current + (nativeEvent.actionName === 'increment' ? 1 : -1))
        }
        style={[styles.bar, bar.style]}
      >
        <View style={[styles.track, { backgroundColor: theme.line }]}>
          <View
            style={[
              styles.track,
              { backgroundColor: theme.accent, width: `${(current / last) * 100}%` },
            ]}
          />
        </View>
        {steps.map((step, index) => (
          <View
            key={step}
            style={[
              styles.dot,
              placeOf(index, DOT),
              { backgroundColor: index <= current ? theme.accent : theme.ink3 },
            ]}
          />
        ))}
        <View style={[styles.knob, placeOf(current, KNOB), { backgroundColor: theme.accent }]} />
      </View>
      <View aria-hidden style={styles.ends}>
        <Txt size={12.5} dim={3}>
          {percentage(steps[0]!)}
        </Txt>
        <Txt size={12.5} dim={3}>
          {percentage(steps[last]!)}
        </Txt>
      </View>
    </View>
  );
}

/**
 * The side padding of half a knob leaves room for the knob at both ends, where half of it hangs
 * over the bar. The track, dots and knob ignore touches, so these go to the bar beneath.
 */
const styles = StyleSheet.create({
  slider: { gap: 4, paddingHorizontal: KNOB / 2 },
  bar: { height: 48, justifyContent: 'center' },
  track: { height: 5, borderRadius: 2.5, pointerEvents: 'none' },
  dot: {
    position: 'absolute',
    width: DOT,
    height: DOT,
    borderRadius: DOT / 2,
    pointerEvents: 'none',
  },
  knob: {
    position: 'absolute',
    width: KNOB,
    height: KNOB,
    borderRadius: KNOB / 2,
    pointerEvents: 'none',
  },
  ends: { flexDirection: 'row', justifyContent: 'space-between' },
});
