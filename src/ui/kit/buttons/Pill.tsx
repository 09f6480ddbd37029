/*
 * Draws a short text in a small rounded box that takes no presses of its own. Colours that the
 * caller leaves out come from the theme's accent.
 */
import { StyleSheet, View } from 'react-native';
import { useTheme } from '../look/theme';
import { Txt } from '../text/Txt';

interface PillProps {
  text: string;
  color?: string;
  bg?: string;
  /**
   * Without it a long text wraps and the pill grows, since its height of 22 is only a minimum.
   */
  numberOfLines?: number;
}

/** A small label. */
export function Pill({ text, color, bg, numberOfLines }: PillProps) {
  const theme = useTheme();
  return (
    <View style={[styles.pill, { backgroundColor: bg ?? theme.accentSoft }]}>
      <Txt w="bold" size={11.5} color={color ?? theme.accent} numberOfLines={numberOfLines}>
        {text}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  pill: {
    minHeight: 22,
    maxWidth: '100%',
    flexShrink: 1,
    borderRadius: 6,
    paddingHorizontal: 7,
    paddingVertical: 2,
    justifyContent: 'center',
  },
});
