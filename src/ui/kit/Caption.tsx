/*
 * Draws a short bold heading in the accent colour, passed through legible together with the
 * background, and gives it the header role for screen readers.
 */
import { StyleSheet } from 'react-native';
import { useTheme } from '../theme';
import { legible } from './legible';
import { Txt } from './Txt';

/** Names a part of a form. */
export function Caption({ children }: { children: string }) {
  const theme = useTheme();
  return (
    <Txt
      w="bold"
      size={14}
      color={legible(theme.accent, theme.bg)}
      accessibilityRole="header"
      style={styles.caption}
    >
      {children}
    </Txt>
  );
}

const styles = StyleSheet.create({ caption: { marginTop: 14 } });
