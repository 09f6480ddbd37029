/*
 * Draws a small rounded badge around a count or a short text. The text size sets the least width
 * and height, so the shape grows with the line height, and the theme supplies the colours. Numbers
 * go through formatNumber, strings are shown as they come.
 */
import { type StyleProp, StyleSheet, View, type ViewStyle } from 'react-native';
import { formatNumber } from '@/i18n';
import { LRM } from '@/i18n/text';
import { underWhite } from './look/fills';
import { useTheme } from './look/theme';
import { Txt, useLineHeight } from './text/Txt';

export interface UnreadBadgeProps {
  value: number | string;
  compact?: boolean;
  muted?: boolean;
  /** Grey, for a chip that is not selected. */
  quiet?: boolean;
  style?: StyleProp<ViewStyle>;
}

export function UnreadBadge({ value, compact, muted, quiet, style }: UnreadBadgeProps) {
  const theme = useTheme();
  // Goes to both the line height and the text, so they must stay the same value. Compact with a
  // line height of 30 gives side = max(18, 30) = 30 and a radius of 15.
  const size = compact ? 11 : 12;
  // One digit makes a circle, in large text too.
  const side = Math.max(compact ? 18 : 22, useLineHeight(size));
  // quiet wins over muted: with both set, the fill is surface2.
  const fill = quiet ? theme.surface2 : underWhite(theme, muted ? theme.ink3 : theme.accent);
  return (
    <View
      style={[
        styles.badge,
        compact && styles.compact,
        {
          backgroundColor: fill,
          minWidth: side,
          minHeight: side,
          borderRadius: Math.max(12, side / 2),
        },
        style,
      ]}
    >
      <Txt
        w="bold"
        size={size}
        color={quiet ? theme.ink2 : theme.accentInk}
        center
        numberOfLines={1}
      >
        {LRM + (typeof value === 'number' ? formatNumber(value) : value)}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  badge: {
    paddingHorizontal: 6,
    alignItems: 'center',
    justifyContent: 'center',
    flexShrink: 0,
    overflow: 'hidden',
  },
  compact: { paddingHorizontal: 4 },
});
