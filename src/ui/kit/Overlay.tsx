import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { type GestureResponderEvent, Modal, type ModalProps, StyleSheet, View } from 'react-native';
import { direction } from '@/i18n';
import { closeByBackButton } from '@/platform/back-button';

export interface OverlayProps {
  children: ReactNode;
  /** What screen readers call it. */
  label?: string;
  animationType?: ModalProps['animationType'];
  /** The back button, or Escape. */
  onRequestClose: () => void;
}

/** A transparent window over the whole screen, with its own focus. */
export function Overlay({ children, label, onRequestClose, ...rest }: OverlayProps) {
  const close = useEffectEvent(onRequestClose);
  useEffect(() => closeByBackButton(() => close()), []);
  return (
    <Modal
      transparent
      statusBarTranslucent
      navigationBarTranslucent
      animationType="none"
      {...rest}
      onRequestClose={onRequestClose}
      accessibilityLabel={label}
    >
      <View {...{ dir: direction }} style={styles.fill}>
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
  return (
    <View
      testID="outside"
      onStartShouldSetResponder={() => true}
      onResponderRelease={onPress}
      onTouchEnd={dropClick}
      style={[StyleSheet.absoluteFill, { backgroundColor: color }]}
    />
  );
}

const styles = StyleSheet.create({ fill: { flex: 1 } });
