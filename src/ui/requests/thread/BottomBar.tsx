import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { useScreenBottomPadding } from '../../kit';
import { useTheme } from '../../theme';

/** What can be done with a request, or what becomes of it, below its messages. */
export function BottomBar({ children }: { children: ReactNode }) {
  const theme = useTheme();
  const paddingBottom = useScreenBottomPadding();
  return (
    <View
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
