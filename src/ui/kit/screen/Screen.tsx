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

/** Side by side, or one below the other where the window is too narrow for the size of the text. */
export function ResponsiveRow({ children, style }: FrameProps) {
  const isWide = useWindowDimensions().width / useInterfaceScale() >= NARROW;
  return <View style={[styles.parts, isWide && styles.row, style]}>{children}</View>;
}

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
  leftToRight: { direction: 'ltr' },
});
