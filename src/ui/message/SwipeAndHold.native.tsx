/*
 * Races a sideways pan against a long press on one element: whichever activates first cancels the
 * other. The pan writes its distance to `x`, from 0 to `FARTHEST`, and both the content and the
 * reply hint take their look from it without rendering. Callbacks go back to the JavaScript thread
 * through `scheduleOnRN`. Because a row may get another `id` during a touch, each gesture notes
 * the id it began with.
 */
import { useLayoutEffect, useState } from 'react';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import Animated, {
  cancelAnimation,
  Extrapolation,
  interpolate,
  type SharedValue,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { CALM, Icon, useReducedMotion } from '../kit';
import { useTheme } from '../kit/look/theme';
import { replyHint } from './reply-hint';
import {
  FARTHEST,
  HINT_FROM,
  HINT_LEAST_SIZE,
  HINT_TO,
  HOLD_MS,
  READING,
  REPLIES,
  STRAY,
  SWIPE_START,
  type SwipeAndHoldProps,
} from './swipe-rules';

/** Content that can be swiped to reply, and held to open its menu. */
export function SwipeAndHold({
  id,
  canSwipe,
  canHold,
  onSwipeStart,
  onReply,
  onHold,
  style,
  children,
  ...rest
}: SwipeAndHoldProps) {
  const isReduced = useReducedMotion(false);
  // The id of the message last swiped here. The hint is mounted only once a swipe has started, and
  // goes when the row shows another message.
  const [swiped, setSwiped] = useState('');
  // Shared values, because the gestures run on another thread.
  const shownId = useSharedValue(id);
  const swipeId = useSharedValue('');
  const holdId = useSharedValue('');
  const x = useSharedValue(0);

  // Runs before the new message is painted, so it doesn't appear pulled aside. The cancelled
  // animation would otherwise go on writing the old message's way back.
  useLayoutEffect(() => {
    shownId.set(id);
    cancelAnimation(x);
    x.set(0);
  }, [id, shownId, x]);

  const swipeStarted = (started: string) => {
    onSwipeStart();
    setSwiped(started);
  };

  // The single offset lets the pan activate in one direction only. Moving up or down by more than
  // `STRAY` first makes it fail, which leaves the touch to the scrolling list.
  const swipe = Gesture.Pan()
    .enabled(canSwipe)
    .activeOffsetX(SWIPE_START * READING)
    .failOffsetY([-STRAY, STRAY])
    .onBegin(() => {
      'worklet';
      swipeId.set(shownId.get());
    })
    .onStart(() => {
      'worklet';
      // If the row has changed since the touch began, the swipe is ignored here and in the steps
      // below.
      if (swipeId.get() === shownId.get()) scheduleOnRN(swipeStarted, swipeId.get());
    })
    .onUpdate(({ translationX }) => {
      'worklet';
      if (swipeId.get() !== shownId.get()) return;
      // `READING` is applied here and again in `pulled`, so `x` itself is a distance that is never
      // negative; a pull the wrong way stays at 0.
      x.set(Math.min(Math.max(translationX * READING, 0), FARTHEST));
    })
    .onEnd((_, isWhole) => {
      'worklet';
      if (swipeId.get() !== shownId.get()) return;
      // `isWhole` is false for a gesture that was interrupted. The present distance counts, not
      // the farthest one, so pulling back to `REPLIES` or less before letting go sends no reply.
      if (isWhole && x.get() > REPLIES) scheduleOnRN(onReply, swipeId.get());
      x.set(isReduced ? 0 : withTiming(0, CALM));
    });

  const hold = Gesture.LongPress()
    .enabled(canHold)
    .minDuration(HOLD_MS)
    .maxDistance(STRAY)
    .onBegin(() => {
      'worklet';
      holdId.set(shownId.get());
    })
    .onStart(({ absoluteY }) => {
      'worklet';
      // Reports the message under the finger when the touch began, even if the row shows another
      // by now, along with the finger's height for the caller.
      scheduleOnRN(onHold, holdId.get(), absoluteY);
    });

  const pulled = useAnimatedStyle(() => ({ transform: [{ translateX: x.get() * READING }] }));

  return (
    <>
      {canSwipe && swiped === id && <ReplyHint x={x} />}
      <GestureDetector gesture={Gesture.Race(swipe, hold)} touchAction="pan-y" userSelect="auto">
        <Animated.View {...rest} style={[style, pulled]}>
          {children}
        </Animated.View>
      </GestureDetector>
    </>
  );
}

function ReplyHint({ x }: { x: SharedValue<number> }) {
  const theme = useTheme();
  const shown = useAnimatedStyle(() => {
    // The clamp holds the ends: the hint is invisible up to `HINT_FROM`, half opaque midway, and
    // complete from `HINT_TO` on.
    const between = (from: number, to: number) =>
      interpolate(x.get(), [HINT_FROM, HINT_TO], [from, to], Extrapolation.CLAMP);
    return { opacity: between(0, 1), transform: [{ scale: between(HINT_LEAST_SIZE, 1) }] };
  });
  return (
    <Animated.View
      aria-hidden
      style={[replyHint.place, { backgroundColor: theme.surface2 }, shown]}
      pointerEvents="none"
    >
      <Icon name="reply" size={18} color={theme.accent} />
    </Animated.View>
  );
}
