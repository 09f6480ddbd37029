import { type ReactNode, useEffect, useId } from 'react';
import { type GestureResponderEvent, Platform, StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { direction } from '@/i18n';
import { isStrayTap } from '../buttons/stray-tap';
import { useMayOpen } from './leaving-windows';
import { Window } from './Window';

export interface OverlayProps {
  children: ReactNode;
  /** What screen readers call it. */
  label?: string;
  /** Fades in and out as the platform's own windows do. */
  fades?: boolean;
  /** The window is closing, and takes no more input. */
  isLeaving?: boolean;
  /** The back button, or Escape. */
  onRequestClose: () => void;
}

/** As long as the platforms' windows take to fade. */
export const FADE_MS = 250;

/**
 * On iOS, a window that opens while another fades out stays invisible. One that opens again itself
 * leaves an invisible window that takes all touches. So iOS doesn't animate these windows: their
 * content fades instead.
 */
const FADES_ITSELF = Platform.OS === 'ios';

function Fading({ isLeaving, children }: Pick<OverlayProps, 'isLeaving' | 'children'>) {
  const opacity = useSharedValue(0);
  useEffect(() => {
    opacity.set(withTiming(isLeaving ? 0 : 1, { duration: FADE_MS }));
  }, [isLeaving, opacity]);
  const faded = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[styles.fill, faded]}>{children}</Animated.View>;
}

/** A transparent window over the whole screen, with its own focus. */
export function Overlay({ children, label, fades, isLeaving, onRequestClose }: OverlayProps) {
  const mayOpen = useMayOpen();
  if (!mayOpen) return null;
  return (
    <Window
      transparent
      label={label}
      isOpen={!isLeaving}
      visible={FADES_ITSELF || !(fades && isLeaving)}
      animationType={fades && !FADES_ITSELF ? 'fade' : 'none'}
      onRequestClose={onRequestClose}
    >
      <View
        {...{ dir: direction, inert: isLeaving }}
        aria-hidden={isLeaving}
        style={[styles.fill, isLeaving && styles.still]}
      >
        {fades && FADES_ITSELF ? <Fading isLeaving={isLeaving}>{children}</Fading> : children}
      </View>
    </Window>
  );
}

/** Browsers click after the touch: with the window closed, what was behind it gets the click. */
const dropClick = (event: GestureResponderEvent) => event.preventDefault();

/**
 * Catches taps beside a panel. It isn't a control and takes no focus: keys and screen readers close
 * the window in their own ways.
 */
export function Outside({ onPress, color }: { onPress: () => void; color?: string }) {
  const own = useId();
  return (
    <View
      testID="outside"
      onStartShouldSetResponder={() => true}
      onResponderRelease={(event) => {
        if (!isStrayTap(event, own)) onPress();
      }}
      onTouchEnd={dropClick}
      style={[StyleSheet.absoluteFill, { backgroundColor: color }]}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 }, still: { pointerEvents: 'none' } });
