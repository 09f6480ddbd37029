import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import { type LayoutChangeEvent, StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  useAnimatedStyle,
  useSharedValue,
  withDelay,
  withRepeat,
  withSequence,
  withTiming,
} from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { textDirection } from '@/i18n';
import { useInterfaceScale } from '../look/theme';
import { useReducedMotion } from '../motion/motion';
import { Txt, type TxtProps } from '../text/Txt';
import { useScreenFocus } from './use-screen-focus';
import { widthNow } from './width-now';

/** How long a moving title rests at each end. */
export const TITLE_PAUSE_MS = 1500;
const POINTS_PER_SECOND = 25;
/** How often it goes there and back. */
const ROUNDS = 2;

/**
 * The movement of a title that is too long for its place. Widths are in points; `from` and `to` are
 * shifts to the right.
 */
export function titleTravel(viewport: number, content: number, isRtl: boolean) {
  const overflow = viewport > 0 ? Math.max(0, content - viewport) : 0;
  const away = overflow === 0 ? 0 : -overflow;
  return {
    overflow,
    from: isRtl ? away : 0,
    to: isRtl ? 0 : away,
    duration: Math.round((overflow * 1000) / POINTS_PER_SECOND),
  };
}

/** The padding of a title, both sides together. */
const PADDING = 4;

/**
 * The factor of its size at which a title fits. Large text makes many titles too long: these shrink
 * as far as needed, but not below their normal size. One that is too long even then keeps its size
 * and moves.
 */
export function titleFit(viewport: number, content: number, scale: number): number {
  if (viewport === 0 || content <= viewport) return 1;
  const share = (viewport - PADDING - 1) / (content - PADDING);
  return share * scale >= 1 ? share : 1;
}

export interface MovingTitleProps extends Omit<TxtProps, 'children'> {
  title: string;
}

const widthOf = (event: LayoutChangeEvent) => event.nativeEvent.layout.width;

interface MeasuredTitleProps extends MovingTitleProps {
  isActive: boolean;
  scale: number;
}

function MeasuredTitle({
  title,
  isActive,
  scale,
  size = 15,
  accessibilityRole,
  ...rest
}: MeasuredTitleProps) {
  const [viewport, setViewport] = useState(0);
  const [content, setContent] = useState(0);
  const box = useRef<View>(null);
  const probe = useRef<View>(null);
  const isLarge = scale > 1;
  // Measures before the first paint, so that nobody sees the title shrink.
  useLayoutEffect(() => {
    if (!isLarge) return;
    setViewport(widthNow(box));
    setContent(widthNow(probe));
  }, [isLarge]);

  const fit = titleFit(viewport, content, scale);
  const text = { ...rest, size };
  const travel = titleTravel(viewport, content, textDirection(title) === 'rtl');
  const { from, to, duration } = travel;
  /** It has finished moving, and is now cut like any text that is too long. */
  const [isRead, setRead] = useState(false);
  if (isRead && !isActive) setRead(false);
  const moves = isActive && !isRead && fit === 1 && travel.overflow > 0.5;
  const progress = useSharedValue(0);

  useEffect(() => {
    progress.set(0);
    if (!moves) return undefined;
    const go = (end: number) =>
      withDelay(TITLE_PAUSE_MS, withTiming(end, { duration, easing: Easing.linear }));
    progress.set(
      withRepeat(withSequence(go(1), go(0)), ROUNDS, false, (isFinished) => {
        'worklet';
        if (isFinished) scheduleOnRN(setRead, true);
      }),
    );
    return () => cancelAnimation(progress);
  }, [duration, moves, progress]);

  const shift = useAnimatedStyle(() => ({
    transform: [{ translateX: from + (to - from) * progress.get() }],
  }));

  const line = (
    <Txt {...text} textFlow="content" numberOfLines={1} ellipsizeMode="clip" style={styles.line}>
      {title}
    </Txt>
  );

  return (
    <View
      ref={box}
      accessible
      accessibilityRole={accessibilityRole}
      accessibilityLabel={title}
      style={styles.box}
      onLayout={(event) => setViewport(widthOf(event))}
    >
      <Txt {...text} numberOfLines={1} style={[styles.line, (moves || fit < 1) && styles.hidden]}>
        {title}
      </Txt>
      {fit < 1 && (
        <View style={styles.fitted} aria-hidden>
          <Txt {...text} size={size * fit} numberOfLines={1} style={styles.line}>
            {title}
          </Txt>
        </View>
      )}
      {(isActive || isLarge) && content === 0 && (
        <View style={styles.probe} {...unheard}>
          <View ref={probe} onLayout={(event) => setContent(widthOf(event))}>
            {line}
          </View>
        </View>
      )}
      {moves && (
        <View style={styles.overlay} {...unheard}>
          <Animated.View style={[{ width: content }, shift]}>{line}</Animated.View>
        </View>
      )}
    </View>
  );
}

/**
 * A title of one line. If it is too long for its place, it slides back and forth a few times, so
 * that all of it can be read.
 */
export function MovingTitle(props: MovingTitleProps) {
  const scale = useInterfaceScale();
  const isFocused = useScreenFocus();
  const isReduced = useReducedMotion(isFocused);
  const { title, size, w } = props;
  return (
    <MeasuredTitle
      key={JSON.stringify([title, size, w, scale])}
      {...props}
      scale={scale}
      isActive={isFocused && !isReduced}
    />
  );
}

const unheard = {
  dir: 'ltr',
  'aria-hidden': true,
} as const;

const styles = StyleSheet.create({
  box: { overflow: 'hidden', minWidth: 0 },
  line: { paddingHorizontal: PADDING / 2 },
  hidden: { opacity: 0 },
  // Wide enough for any title; the view inside it is as wide as its text.
  probe: {
    position: 'absolute',
    width: 10_000,
    flexDirection: 'row',
    direction: 'ltr',
    opacity: 0,
    pointerEvents: 'none',
  },
  fitted: { ...StyleSheet.absoluteFill, justifyContent: 'center', pointerEvents: 'none' },
  overlay: { ...StyleSheet.absoluteFill, direction: 'ltr', pointerEvents: 'none' },
});
