/*
 * Shows how much of a video has played and seeks in it by sliding, arrow keys or screen reader
 * actions. Each way ends in `seek`, which takes a share of the length and gives `onSeek` a time in
 * seconds. The bar keeps no position itself: the knob moves when a new `position` comes in.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { duration } from '@/i18n/format';
import { useSlide } from '../kit';

interface SeekBarProps {
  /** In seconds, as is `length`, which is 0 until it is known. */
  position: number;
  length: number;
  onSeek: (position: number) => void;
}

/**
 * Half of it is subtracted to centre the knob on the end of the played part: halfway along a bar
 * of 200, its left edge is at 93. Near the start it stops at 0.
 */
const KNOB = 14;
/** Seconds per arrow key, or per swipe with a screen reader. */
const STEP_S = 5;

/** Runs from left to right in every language, as in other players. */
export function SeekBar({ position, length, onSeek }: SeekBarProps) {
  // 30 of 120 seconds give 0.25. An unknown length gives 0, and a position past the end gives 1.
  const progress = length > 0 ? Math.min(1, position / length) : 0;
  const seek = (part: number) => {
    if (length > 0) onSeek(Math.min(Math.max(part, 0), 1) * length);
  };
  const [width, bar] = useSlide(seek);
  // At 118 of 120 seconds, a step of 5 gives 123 / 120, which `seek` cuts to 1, so playback goes
  // to 120. With a length of 0 the quotient is useless, but `seek` then does nothing.
  const step = (seconds: number) => seek((position + seconds) / length);
  const keys = {
    onKeyDown: (event: KeyboardEvent) => {
      // Other keys give `undefined` and pass on untouched, so the viewer can still react to them.
      const seconds = { ArrowLeft: -STEP_S, ArrowRight: STEP_S }[event.key];
      if (seconds === undefined) return;
      event.preventDefault();
      event.stopPropagation(); // the viewer would turn the page
      step(seconds);
    },
  };
  return (
    <View
      {...keys}
      {...bar}
      accessible
      tabIndex={0}
      role="slider"
      accessibilityLabel={t('Bubble.videoBubble')}
      aria-valuemin={0}
      aria-valuemax={Math.round(length)}
      aria-valuenow={Math.round(position)}
      aria-valuetext={`${duration(position)} / ${duration(length)}`}
      accessibilityActions={[{ name: 'increment' }, { name: 'decrement' }]}
      onAccessibilityAction={({ nativeEvent }) =>
        step(nativeEvent.actionName === 'increment' ? STEP_S : -STEP_S)
      }
      style={[styles.bar, bar.style]}
    >
      <View style={styles.track}>
        <View style={[styles.played, { width: `${progress * 100}%` }]} />
      </View>
      <View style={[styles.knob, { left: Math.max(0, progress * width - KNOB / 2) }]} />
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { flex: 1, height: 34, justifyContent: 'center' },
  track: {
    height: 4,
    borderRadius: 2,
    overflow: 'hidden',
    backgroundColor: 'rgba(255,255,255,0.3)',
    pointerEvents: 'none',
  },
  played: { height: 4, backgroundColor: '#fff' },
  knob: {
    position: 'absolute',
    width: KNOB,
    height: KNOB,
    borderRadius: KNOB / 2,
    backgroundColor: '#fff',
    pointerEvents: 'none',
  },
});
