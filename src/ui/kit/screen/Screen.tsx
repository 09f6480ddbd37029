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

/** Side by side, or one below the other where the window is too narrow for the size of the text. */
export const ResponsiveRow = ({ children, style }: FrameProps) => (
  <View style={[styles.parts, useIsWide() && styles.row, style]}>{children}</View>
);

/** The button that goes on, and after it the way out. Side by side, the first stands at the end, as in a dialog. */
export const ButtonPair = ({ children }: FrameProps) => (
  <View style={[styles.parts, useIsWide() && styles.fromEnd]}>{children}</View>
);

/** For what reads from the left in every language: digits of a code, an address with its icon. */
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
