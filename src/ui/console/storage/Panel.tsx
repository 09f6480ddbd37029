import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { radius, useTheme } from '../../kit/look/theme';

export function Panel({ children }: { children: ReactNode }) {
  const theme = useTheme();
  return <View style={[styles.panel, { backgroundColor: theme.surface }]}>{children}</View>;
}

const styles = StyleSheet.create({
  panel: { borderRadius: radius.l, padding: 16, gap: 10 },
});
