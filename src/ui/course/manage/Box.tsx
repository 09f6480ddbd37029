/*
 * Draws a bold title, marked as a header for accessibility, with the children below it on a
 * rounded surface. The background is read from the theme on rendering, while spacing and corners
 * are static.
 */
import type { ReactNode } from 'react';
import { StyleSheet, View } from 'react-native';
import { Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

/** A titled part of the course's management. */
export function Box({ title, children }: { title: string; children: ReactNode }) {
  const theme = useTheme();
  return (
    <View style={[styles.box, { backgroundColor: theme.surface }]}>
      <Txt w="bold" size={16} accessibilityRole="header">
        {title}
      </Txt>
      {children}
    </View>
  );
}

const styles = StyleSheet.create({ box: { gap: 8, padding: 14, borderRadius: radius.l } });
