import { useEffect, useRef } from 'react';
import { StyleSheet, type TextInput, View } from 'react-native';
import { useTheme } from '../look/theme';
import { Caption } from '../text/Caption';
import { Input, type InputProps } from './Input';

interface LabelledInputProps extends InputProps {
  label: string;
  /** A new object for each attempt to send a wrong text: marks and focuses the field. */
  refused?: object | null;
}

/** A text field with its label above, where it fits in every language and stays while typing. */
export function LabelledInput({ label, refused, style, ...rest }: LabelledInputProps) {
  const { danger } = useTheme();
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (refused) field.current?.focus();
  }, [refused]);
  return (
    <View style={styles.field}>
      <Caption ofField>{label}</Caption>
      <Input
        ref={field}
        accessibilityLabel={label}
        {...(refused && INVALID)}
        {...rest}
        style={[style, refused && { borderColor: danger, outlineColor: danger }]}
      />
    </View>
  );
}

/** For the page's screen readers. */
const INVALID: object = { 'aria-invalid': true };

const styles = StyleSheet.create({ field: { gap: 6 } });
