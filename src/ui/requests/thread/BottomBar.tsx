/*
 * Draws the themed bar that holds a notice or buttons at the bottom of a thread, and reports its
 * layout to the kit.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { columns, useButtonsBelowNotices, useScreenBottomPadding } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** The bar below a request's messages, with actions or a notice. */
export function BottomBar({ children }: { children: ReactNode }) {
  const theme = useTheme();
  const paddingBottom = useScreenBottomPadding();
  // The bottom inset goes in as a negative number, such as -34 for 34. As the onLayout handler,
  // the result runs again when the bar's size changes, for instance as a retry button appears.
  const measure = useButtonsBelowNotices(-useSafeAreaInsets().bottom);
  return (
    <View
      onLayout={measure}
      style={[
        styles.bar,
        { paddingBottom, backgroundColor: theme.surface, borderTopColor: theme.line },
      ]}
    >
      <View style={[columns.text, styles.content]}>{children}</View>
    </View>
  );
}

const styles = StyleSheet.create({
  bar: { paddingTop: 10, borderTopWidth: StyleSheet.hairlineWidth },
  content: { gap: 6, paddingHorizontal: 16 },
});
