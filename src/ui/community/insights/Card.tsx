/*
 * Draws the frame that the insights share: a line with an optional icon, the title and an optional
 * action, and the content below it. The caller's `style` comes last, so it can override the card's
 * own.
 */
import type { ReactNode } from 'react';
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { Icon, type IconName, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface CardProps {
  title: string;
  icon?: IconName;
  /** At the end of the title's line. */
  action?: ReactNode;
  style?: StyleProp<ViewStyle>;
  children?: ReactNode;
}

export function Card({ title, icon, action, style, children }: CardProps) {
  const theme = useTheme();
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }, style]}>
      <View style={styles.head}>
        {icon && <Icon name={icon} size={18} color={theme.accent} />}
        <Txt w="bold" size={14.5} accessibilityRole="header" style={styles.title}>
          {title}
        </Txt>
        {action}
      </View>
      {children}
    </View>
  );
}

/**
 * FigureCards adds this twice to a number's width, so its sums hold only while the card uses it on
 * both sides.
 */
export const CARD_PADDING = 14;

const styles = StyleSheet.create({
  card: { gap: 8, padding: CARD_PADDING, borderRadius: radius.l },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1 },
});
