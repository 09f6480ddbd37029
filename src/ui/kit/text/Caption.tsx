import { StyleSheet } from 'react-native';
import { legible } from '../look/legible';
import { useTheme } from '../look/theme';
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
