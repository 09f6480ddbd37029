import { type ReactNode, useEffect, useEffectEvent } from 'react';
import { Modal, StyleSheet, View } from 'react-native';
import { direction } from '@/i18n';
import { closeByBackButton } from '@/platform/back-button';
import { useTheme } from '../theme';
import { DialogHost } from './Dialog';
import { useReducedMotion } from './motion';
import { ToastHost } from './Toast';

interface FullWindowProps {
  open: boolean;
  /** What screen readers call it. */
  label: string;
  /** Asks for `open` to become false. */
  onClose: () => void;
  children: ReactNode;
}

/** A step that takes the whole screen, and slides up above the one where it began. */
export function FullWindow({ open, label, onClose, children }: FullWindowProps) {
  const theme = useTheme();
  const isReduced = useReducedMotion(open);
  const close = useEffectEvent(onClose);
  useEffect(() => (open ? closeByBackButton(() => close()) : undefined), [open]);
  return (
    <Modal
      visible={open}
      statusBarTranslucent
      navigationBarTranslucent
      animationType={isReduced ? 'none' : 'slide'}
      onRequestClose={onClose}
      accessibilityLabel={label}
    >
      <View {...{ dir: direction }} style={[styles.window, { backgroundColor: theme.bg }]}>
        {children}
        <ToastHost />
        <DialogHost />
      </View>
    </Modal>
  );
}

const styles = StyleSheet.create({ window: { flex: 1, direction } });
