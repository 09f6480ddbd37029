import { type ReactNode, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { direction } from '@/i18n';
import { useTheme } from '../look/theme';
import { useReducedMotion } from '../motion/motion';
import { DialogHost } from './Dialog';
import { leave } from './leaving-windows';
import { ToastHost } from './Toast';
import { Window } from './Window';

interface FullWindowProps {
  open: boolean;
  /** What screen readers call it. */
  label: string;
  /** Asks for `open` to become false. */
  onClose: () => void;
  children: ReactNode;
}

/** The duration of the platforms' slide animation, which can't be cut short. */
const SLIDE_MS = 550;

/** A step that fills the screen. It slides up over the screen where it began. */
export function FullWindow({ open, label, onClose, children }: FullWindowProps) {
  const theme = useTheme();
  const isReduced = useReducedMotion(open);
  useEffect(() => {
    if (!open || isReduced) return undefined;
    return () => {
      const left = leave();
      setTimeout(left, SLIDE_MS);
    };
  }, [open, isReduced]);
  return (
    <Window
      label={label}
      isOpen={open}
      animationType={isReduced ? 'none' : 'slide'}
      onRequestClose={onClose}
    >
      <View {...{ dir: direction }} style={[styles.window, { backgroundColor: theme.bg }]}>
        {children}
        <ToastHost />
        <DialogHost />
      </View>
    </Window>
  );
}

const styles = StyleSheet.create({ window: { flex: 1, direction } });
