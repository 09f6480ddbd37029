import { StyleSheet, View, type ViewProps } from 'react-native';
import { radius, useTheme } from '../look/theme';

/** Rows that belong together in a form, with lines between them. */
export function FramedRows({ style, ...rest }: ViewProps) {
  const theme = useTheme();
  const colours = { borderColor: theme.line, backgroundColor: theme.line };
  return <View {...rest} style={[styles.rows, colours, style]} />;
}

const styles = StyleSheet.create({
  rows: { gap: 1, borderWidth: 1, borderRadius: radius.m, overflow: 'hidden' },
});
