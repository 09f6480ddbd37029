import { StyleSheet } from 'react-native';
import { dataDirection, direction } from '@/i18n';
import { hasArabicLetters, isolateRtl } from '@/i18n/text';
import { fieldEdge } from '../look/fills';
import { INPUT_RIGHT, latinFonts, radius, useTheme } from '../look/theme';
import { DigitInput, type DigitInputProps } from './DigitInput';

export interface InputProps extends DigitInputProps {
  /** For addresses, codes, numbers and other data, which read from the left in every language. */
  ltr?: boolean;
  /** Turns off correction, completion and capitals. */
  code?: boolean;
}

const asTyped = {
  autoCorrect: false,
  spellCheck: false,
  autoCapitalize: 'none',
  importantForAutofill: 'no',
  keyboardType: 'visible-password',
} as const;

/** The text field of every form. */
export function Input({ ltr, code, style, ...rest }: InputProps) {
  const theme = useTheme();
  const { value, placeholder = '' } = rest;
  // An Arabic placeholder is aligned as words, also in a field for data.
  const isData = ltr && !(value === '' && hasArabicLetters(placeholder));
  return (
    <DigitInput
      placeholderTextColor={theme.ink3}
      accessibilityLabel={rest.placeholder}
      autoComplete="off" // else browsers keep drafts in session files, even after a sign-out
      {...(code ? asTyped : {})}
      {...rest}
      {...(ltr && hasArabicLetters(placeholder) && { placeholder: isolateRtl(placeholder) })}
      style={[
        styles.input,
        {
          borderColor: fieldEdge(theme),
          backgroundColor: theme.surface,
          color: theme.ink,
        },
        isData ? styles.data : styles.text,
        style,
      ]}
    />
  );
}

const styles = StyleSheet.create({
  input: {
    minHeight: 52,
    paddingVertical: 10,
    paddingHorizontal: 14,
    borderRadius: radius.m,
    borderWidth: 1,
    fontSize: 16,
  },
  data: { fontFamily: latinFonts.regular, textAlign: 'left', writingDirection: dataDirection },
  text: { textAlign: INPUT_RIGHT, writingDirection: direction },
});
