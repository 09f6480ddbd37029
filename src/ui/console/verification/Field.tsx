import { StyleSheet, View } from 'react-native';
import { Input, type InputProps, legible, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** A text field of a long form: its name above it stands out as the captions of the choices do. */
export function Field({ label, ...rest }: InputProps & { label: string }) {
  const theme = useTheme();
  return (
    <View style={styles.field}>
      <Txt aria-hidden w="bold" size={14} color={legible(theme.accent, theme.bg)}>
        {label}
      </Txt>
      <Input accessibilityLabel={label} autoCapitalize="none" {...rest} />
    </View>
  );
}

const styles = StyleSheet.create({ field: { gap: 8, marginTop: 14 } });
