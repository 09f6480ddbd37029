import type { Ref } from 'react';
import {
  type DimensionValue,
  Platform,
  StyleSheet,
  TextInput,
  type TextInputProps,
  type TextStyle,
} from 'react-native';
import { direction, inputAlignment } from '@/i18n';
import { isLatinText, toLatinDigits } from '@/i18n/text';
import { plainNumber, typedNumber } from '@/i18n/typed-number';
import { fonts, latinFonts } from '../look/fonts';
import { useInterfaceScale, useTheme } from '../look/theme';

export interface DigitInputProps extends TextInputProps {
  ref?: Ref<TextInput>;
  /** For an amount of dollars. */
  dollars?: boolean;
}

const firstNumber = (...values: unknown[]): number =>
  values.find((value) => typeof value === 'number') ?? 0;

/** The height of one line in this size, with the style's padding and border. */
function leastHeight(style: TextStyle, fontSize: number, lineHeight = 0): number {
  const { height, minHeight, padding, paddingVertical, borderWidth = 0 } = style;
  const line =
    Math.max(lineHeight, Math.ceil(fontSize * 1.45)) +
    firstNumber(style.paddingTop, paddingVertical, padding) +
    firstNumber(style.paddingBottom, paddingVertical, padding) +
    2 * borderWidth;
  return Math.max(firstNumber(height), firstNumber(minHeight), line);
}

/** Enter closes a phone's keyboard. In a page it would only take the focus from the field. */
const staysAtEnter = Platform.select({ web: { blurOnSubmit: false } });

/** Grows with the text. Phones do this by themselves. */
const asHighAsText = Platform.select({ web: { fieldSizing: 'content' } as TextStyle });

/**
 * In a page, a field loses its caret's place when its text is set from outside. So digits are
 * replaced in the field itself, before anything reads its text.
 */
function foldInPlace(field: HTMLInputElement, fold: (text: string) => string): void {
  const { value, selectionEnd } = field;
  const folded = fold(value);
  if (folded === value) return;
  field.value = folded;
  if (selectionEnd === null) return; // null for e-mail fields
  const caret = Math.max(0, folded.length - (value.length - selectionEnd));
  field.setSelectionRange(caret, caret);
}

/**
 * A text field that shows and returns the digits 0 to 9, whichever keyboard typed them. When it
 * loses the focus, a number is rewritten as it was understood.
 */
export function DigitInput({
  value,
  defaultValue,
  placeholder,
  dollars,
  onChange,
  onChangeText,
  onBlur,
  style,
  ...rest
}: DigitInputProps) {
  const scale = useInterfaceScale();
  const { accent, dark } = useTheme();
  const isDecimal = rest.keyboardType === 'decimal-pad' || rest.inputMode === 'decimal';
  const kind = dollars ? 'dollars' : isDecimal ? 'exact' : null;
  const fold = (text: string) => (kind ? typedNumber(text, kind) : toLatinDigits(text));
  const settle = () => {
    const plain = kind && value !== undefined ? plainNumber(value, kind) : null;
    if (plain !== null && plain !== value) onChangeText?.(plain);
  };

  const shown = (value ?? defaultValue) || placeholder || '';
  const letters = isLatinText(shown) ? latinFonts : fonts;
  const own = StyleSheet.flatten(style) ?? {};
  const fontSize = (own.fontSize ?? 14) * scale;
  const lineHeight = own.lineHeight === undefined ? undefined : Math.ceil(own.lineHeight * scale);
  const minHeight = leastHeight(own, fontSize, lineHeight);
  const isHidden = own.opacity === 0 && own.height === 1;
  const grows = !isHidden && (own.height === undefined || typeof own.height === 'number');
  const grown: { height?: DimensionValue; minHeight?: number } = { height: undefined, minHeight };

  return (
    <TextInput
      keyboardAppearance={dark ? 'dark' : 'light'}
      {...(dollars && { keyboardType: 'decimal-pad' })}
      {...staysAtEnter}
      {...rest}
      value={value === undefined ? undefined : fold(value)}
      defaultValue={defaultValue === undefined ? undefined : fold(defaultValue)}
      placeholder={placeholder === undefined ? undefined : toLatinDigits(placeholder)}
      onChange={(event) => {
        if (Platform.OS === 'web') foldInPlace(event.target as object as HTMLInputElement, fold);
        onChange?.(event);
      }}
      onChangeText={onChangeText && ((text) => onChangeText(fold(text)))}
      onBlur={(event) => {
        settle();
        onBlur?.(event);
      }}
      allowFontScaling={false}
      style={[
        { textAlign: inputAlignment, writingDirection: direction, fontFamily: letters.regular },
        { outlineColor: accent },
        style,
        grows && grown,
        rest.multiline && asHighAsText,
        { fontSize },
        lineHeight !== undefined && { lineHeight },
      ]}
    />
  );
}
