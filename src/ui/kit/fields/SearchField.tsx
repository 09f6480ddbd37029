/*
 * Sets up a `DigitInput` for searching, focused as soon as it appears. The text and its handlers
 * stay with the caller and pass through `rest`.
 */
import { StyleSheet } from 'react-native';
import { INPUT_RIGHT, radius, useTheme } from '../look/theme';
import { DigitInput, type DigitInputProps } from './DigitInput';

/**
 * A caller can't pass these two: the look is fixed here, and `label` serves as the placeholder.
 */
interface SearchFieldProps extends Omit<DigitInputProps, 'style' | 'placeholder'> {
  /** What is searched, as a request: "Search messages". */
  label: string;
}

/** The search field of a header. It fills its row. */
export function SearchField({ label, ...rest }: SearchFieldProps) {
  const theme = useTheme();
  // `rest` follows the defaults, so a caller can override them, such as `autoFocus`. The style
  // comes after it and stays as it is.
  return (
    <DigitInput
      autoComplete="off"
      autoFocus
      placeholder={label}
      placeholderTextColor={theme.ink3}
      accessibilityLabel={label}
      inputMode="search"
      returnKeyType="search"
      autoCorrect={false}
      autoCapitalize="none"
      {...rest}
      style={[
        styles.field,
        {
          color: theme.ink,
          backgroundColor: theme.surface2,
          textAlign: INPUT_RIGHT,
        },
      ]}
    />
  );
}

const styles = StyleSheet.create({
  field: {
    flex: 1,
    minWidth: 0,
    minHeight: 44,
    marginEnd: 6,
    borderRadius: radius.m,
    paddingHorizontal: 12,
    fontSize: 16,
  },
});
