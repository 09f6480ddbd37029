import { type ReactNode, type TouchEvent, useEffect, useRef, useState } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useTheme } from '../look/theme';
import { CALM } from '../motion/motion';

export interface PullToRefreshProps {
  isRefreshing: boolean;
  onRefresh: () => void;
  /** A list. On phones it needs `refreshing` and `onRefresh` itself. */
  children: ReactNode;
}

/** The spinner comes down by this part of the finger's way, up to `LONGEST`. */
const RESISTANCE = 0.45;
const LONGEST = 84;
/** The spinner's place while the list loads. Letting go above it doesn't refresh. */
const REST = 56;
const SIZE = 36;

/** Whether all that can scroll under the finger is at its top. */
function isAtTop(touched: Element, frame: Element): boolean {
  for (let at: Element | null = touched; at && at !== frame; at = at.parentElement) {
    if (at.scrollTop > 0) return false;
  }
  return true;
}

/** Pull to refresh for browsers, which lack it: a finger pulls a spinner down over the list. */
export function PullToRefresh({ isRefreshing, onRefresh, children }: PullToRefreshProps) {
  const theme = useTheme();
  const from = useRef<number>(undefined);
  const [isPulled, setIsPulled] = useState(false);
  const pulled = useSharedValue(0);
  useEffect(() => {
    pulled.set(withTiming(isRefreshing ? REST : 0, CALM));
    if (isRefreshing) return undefined;
    const timer = setTimeout(() => setIsPulled(false), CALM.duration);
    return () => clearTimeout(timer);
  }, [isRefreshing, pulled]);
  const lowered = useAnimatedStyle(() => ({
    opacity: Math.min(1, pulled.get() / REST),
    transform: [{ translateY: pulled.get() - SIZE }],
  }));

  const begin = ({ touches, target, currentTarget }: TouchEvent) => {
    const [finger] = touches.length === 1 && !isRefreshing ? [touches[0]] : [];
    from.current = finger && isAtTop(target as Element, currentTarget) ? finger.clientY : undefined;
  };
  const move = ({ touches, target, currentTarget }: TouchEvent) => {
    if (from.current === undefined) return;
    if (!isAtTop(target as Element, currentTarget)) from.current = undefined;
    const way = from.current === undefined ? 0 : (touches[0]?.clientY ?? 0) - from.current;
    pulled.set(Math.min(LONGEST, Math.max(0, way * RESISTANCE)));
    if (way > 0) setIsPulled(true);
  };
  const end = () => {
    if (from.current === undefined) return;
    from.current = undefined;
    if (pulled.get() >= REST) {
      onRefresh();
      return;
    }
    pulled.set(withTiming(0, CALM));
    setTimeout(() => setIsPulled(false), CALM.duration);
  };
  return (
    <View
      {...({
        onTouchStart: begin,
        onTouchMove: move,
        onTouchEnd: end,
        onTouchCancel: end,
      } as object)}
      style={styles.frame}
    >
      {children}
      {(isPulled || isRefreshing) && (
        <Animated.View
          aria-hidden={!isRefreshing}
          style={[styles.sign, { backgroundColor: theme.surface }, lowered]}
        >
          <ActivityIndicator color={theme.accent} />
        </Animated.View>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { flex: 1, overflow: 'hidden' },
  sign: {
    position: 'absolute',
    top: 0,
    alignSelf: 'center',
    width: SIZE,
    height: SIZE,
    borderRadius: SIZE / 2,
    alignItems: 'center',
    justifyContent: 'center',
    boxShadow: '0 2px 8px rgba(0, 0, 0, 0.22)',
    pointerEvents: 'none',
  },
});
