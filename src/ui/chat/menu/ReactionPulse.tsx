/*
 * Fades one reaction in over the middle of its message, holds it briefly, fades it out and then
 * tells the parent to remove it. The animation and the final call run separately but share the
 * same durations, 120 + 90 + 190 = 400 ms in all.
 */
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import Animated, {
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { visualSide } from '../../kit';
import type { WindowRect } from '../../message/bubble-props';
import { ReactionGlyph } from '../../message/rich-text';

const BOX = 52;
/**
 * The glyph starts this far below its place and sinks back as it fades.
 */
const RISE = 6;
const COMES_MS = 120;
const STAYS_MS = 90;
const GOES_MS = 190;

interface ReactionPulseProps {
  reaction: string;
  anchor: WindowRect;
  onEnd: () => void;
}

/** Shows a new reaction over its message for a moment. */
export function ReactionPulse({ reaction, anchor, onEnd }: ReactionPulseProps) {
  const progress = useSharedValue(0);
  useEffect(() => {
    progress.set(
      withSequence(
        withTiming(1, { duration: COMES_MS }),
        withDelay(STAYS_MS, withTiming(0, { duration: GOES_MS })),
      ),
    );
  }, [progress]);
  // Kept apart from the animation: a new `onEnd` restarts only this timer, not the pulse.
  useEffect(() => {
    const timer = setTimeout(onEnd, COMES_MS + STAYS_MS + GOES_MS);
    return () => clearTimeout(timer);
  }, [onEnd]);
  const style = useAnimatedStyle(() => ({
    opacity: progress.get(),
    transform: [{ translateY: (1 - progress.get()) * RISE }],
  }));
  // Centres the box on the message. An anchor at x 100 with width 200 gives 100 + 148 / 2 = 174;
  // one narrower than the box makes it stick out equally on both sides.
  const left = anchor.x + (anchor.width - BOX) / 2;
  const top = anchor.y + (anchor.height - BOX) / 2;
  return (
    <Animated.View aria-hidden style={[styles.box, visualSide('left', left), { top }, style]}>
      <ReactionGlyph k={reaction} size={40} />
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  box: {
    position: 'absolute',
    width: BOX,
    height: BOX,
    alignItems: 'center',
    justifyContent: 'center',
    pointerEvents: 'none',
  },
});
