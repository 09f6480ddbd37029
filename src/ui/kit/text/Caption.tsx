import { StyleSheet } from 'react-native';
import { legible } from '../look/legible';
import { useTheme } from '../look/theme';
import { Txt } from './Txt';

interface CaptionProps {
  children: string;
  /** It labels a single field, which gives screen readers this name itself. */
  ofField?: boolean;
}

/** The heading of a part of a form. */
export function Caption({ children, ofField = false }: CaptionProps) {
  const theme = useTheme();
  return (
    <Txt
      w="bold"
      size={14}
      color={legible(theme.accent, theme.bg)}
      aria-hidden={ofField}
      accessibilityRole={ofField ? undefined : 'header'}
      style={!ofField && styles.part}
    >
      {children}
    </Txt>
  );
}

const styles = StyleSheet.create({ part: { marginTop: 14 } });
