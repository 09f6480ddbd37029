import type { ReactNode } from 'react';
import {
  type StyleProp,
  StyleSheet,
  useWindowDimensions,
  View,
  type ViewStyle,
} from 'react-native';
import { useFocusPlace } from '../focus/use-focus-place';
import { useInterfaceScale, useTheme } from '../look/theme';

interface FrameProps {
  children?: ReactNode;
  style?: StyleProp<ViewStyle>;
}

/** The frame of every screen. */
export function Screen({ children, style }: FrameProps) {
  const theme = useTheme();
  return (
    <View
      ref={useFocusPlace()}
      role="main"
      style={[styles.screen, { backgroundColor: theme.bg }, style]}
    >
      {children}
    </View>
  );
}

const NARROW = 315;

const useIsWide = (): boolean => useWindowDimensions().width / useInterfaceScale() >= NARROW;

/** Children side by side, or below each other if the window is too narrow for the text size. */
export const ResponsiveRow = ({ children, style }: FrameProps) => (
  <View style={[styles.parts, useIsWide() && styles.row, style]}>{children}</View>
);

/**
 * The button that goes on, then the one that cancels. Side by side, the first one is at the end, as
 * in a dialog.
 */
export const ButtonPair = ({ children }: FrameProps) => (
  <View style={[styles.parts, useIsWide() && styles.fromEnd]}>{children}</View>
);

/** For what reads left to right in every language: a code's digits, an address with its icon. */
export function LeftToRight({ children, style }: FrameProps) {
  return (
    <View {...{ dir: 'ltr' }} style={[styles.leftToRight, style]}>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  screen: { flex: 1 },
  parts: { gap: 8 },
  row: { flexDirection: 'row' },
  fromEnd: { flexDirection: 'row-reverse' },
  leftToRight: { direction: 'ltr' },
});
