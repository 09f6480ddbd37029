import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { useButtonsBelowNotices, useScreenBottomPadding } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** What can be done with a request, or what becomes of it, below its messages. */
export function BottomBar({ children }: { children: ReactNode }) {
  const theme = useTheme();
  const paddingBottom = useScreenBottomPadding();
  const measure = useButtonsBelowNotices(-useSafeAreaInsets().bottom);
  return (
    <View
      onLayout={measure}
      style={[
        styles.bar,
        { paddingBottom, backgroundColor: theme.surface, borderTopColor: theme.line },
      ]}
    >
      {children}
    </View>
  );
}

const styles = StyleSheet.create({
  bar: {
    gap: 6,
    paddingHorizontal: 16,
    paddingTop: 10,
    borderTopWidth: StyleSheet.hairlineWidth,
  },
});
