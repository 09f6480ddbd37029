import { type ReactNode, useEffect, useEffectEvent, useId } from 'react';
import { type GestureResponderEvent, Modal, StyleSheet, View } from 'react-native';
import { direction } from '@/i18n';
import { closeByBackButton } from '@/platform/back-button';
import { useTurn } from './leaving-windows';
import { isStrayTap } from './stray-tap';

export interface OverlayProps {
  children: ReactNode;
  /** What screen readers call it. */
  label?: string;
  /** It comes and goes as the platform's own windows do. */
  fades?: boolean;
  /** It is only seen to go by now, and nobody can use it. */
  isLeaving?: boolean;
  /** The back button, or Escape. */
  onRequestClose: () => void;
}

/** A transparent window over the whole screen, with its own focus. */
export function Overlay({ children, label, fades, isLeaving, onRequestClose }: OverlayProps) {
  const close = useEffectEvent(onRequestClose);
  useEffect(() => (isLeaving ? undefined : closeByBackButton(() => close())), [isLeaving]);
  const isTurn = useTurn();
  if (!isTurn) return null;
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      visible={!(fades && isLeaving)}
      animationType={fades ? 'fade' : 'none'}
      onRequestClose={onRequestClose}
      accessibilityLabel={label}
    >
      <View
        {...{ dir: direction, inert: isLeaving }}
        aria-hidden={isLeaving}
        style={[styles.fill, isLeaving && styles.still]}
      >
        {children}
      </View>
    </Modal>
  );
}

/** A browser clicks after the touch, on whatever lies there by then: the window has gone, and what it covered is pressed. */
const dropClick = (event: GestureResponderEvent) => event.preventDefault();

/**
 * Catches taps beside a panel. It is no control and takes no focus: keys and screen readers close the window
 * by its own means.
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
