/*
 * Recognises touches with gesture-handler and passes them to `hand`, which moves and zooms the
 * photo. `isHeld` decides what one finger does: it drags the page up or down while false, and pans
 * the photo while true. Pinching works alongside both. The callbacks are worklets on the UI
 * thread, so what they call on `hand` must be able to run there.
 */
import { View } from 'react-native';
import { Gesture, GestureDetector } from 'react-native-gesture-handler';
import { scheduleOnRN } from 'react-native-worklets';
import { DRAG_FROM, PAN_FROM, TAP_MS } from './photo-hand';
import type { PhotoTouchProps } from './photo-touch';

/** Handles touches on a photo. */
export function PhotoTouch(props: PhotoTouchProps) {
  const { hand, isActive, hasPhoto, isHeld, onTap, style, children } = props;

  // Fails after `DRAG_FROM` sideways, which leaves the swipe to the pager. It doesn't ask for
  // `hasPhoto`, so a page that failed to load can still be dragged.
  const drag = Gesture.Pan()
    .enabled(isActive && !isHeld)
    .maxPointers(1)
    .activeOffsetY([-DRAG_FROM, DRAG_FROM])
    .failOffsetX([-DRAG_FROM, DRAG_FROM])
    .onUpdate(({ translationY }) => {
      'worklet';
      hand.drag(translationY);
    })
    .onEnd(({ velocityY }, isWhole) => {
      'worklet';
      hand.endDrag(velocityY, isWhole);
    });

  const pan = Gesture.Pan()
    .enabled(isActive && hasPhoto && isHeld)
    .maxPointers(1)
    .minDistance(PAN_FROM)
    .onStart(() => {
      'worklet';
      hand.beginPan();
    })
    .onUpdate(({ translationX, translationY }) => {
      'worklet';
      hand.pan(translationX, translationY);
    });

  const pinch = Gesture.Pinch()
    .enabled(isActive && hasPhoto)
    .onStart(() => {
      'worklet';
      hand.beginPinch();
    })
    .onUpdate(({ scale }) => {
      'worklet';
      hand.pinch(scale);
    })
    .onEnd(() => {
      'worklet';
      hand.endPinch();
    });

  const tap = (count: number) =>
    Gesture.Tap()
      .enabled(isActive && hasPhoto)
      .numberOfTaps(count)
      .maxDuration(TAP_MS)
      .maxDelay(TAP_MS);
  const doubleTap = tap(2).onEnd((_, isWhole) => {
    'worklet';
    if (isWhole && hand.isTap()) hand.doubleTap();
  });
  // `onTap` belongs to the JS thread, so the worklet schedules it there instead of calling it.
  const singleTap = tap(1).onEnd((_, isWhole) => {
    'worklet';
    if (isWhole && hand.isTap()) scheduleOnRN(onTap);
  });

  // `Exclusive` holds the single tap back until the double tap has failed, so zooming by double
  // tap doesn't also fire `onTap`.
  const oneFinger = Gesture.Race(pan, drag, Gesture.Exclusive(doubleTap, singleTap));
  return (
    <GestureDetector gesture={Gesture.Simultaneous(pinch, oneFinger)}>
      <View style={style}>{children}</View>
    </GestureDetector>
  );
}
