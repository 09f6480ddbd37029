import type { ReactNode } from 'react';
import { Text, type TextStyle } from 'react-native';
import { hasArabicLetters } from '@/i18n/text';

const WORD_OR_NUMBER = /\p{L}+|\p{Nd}+(?:[.,:/]\p{Nd}+)*/gu;

/**
 * Browsers cut a right-to-left line at its left, where a number begins: 2417 would end as 417. They
 * drop an inline block as a whole, so each number becomes one.
 */
export function withWholeNumbers(text: string): ReactNode {
  const parts: ReactNode[] = [];
  let written = 0;
  let isAmongArabic = true;
  for (const { 0: found, index } of text.matchAll(WORD_OR_NUMBER)) {
    if (/^\p{L}/u.test(found)) {
      isAmongArabic = hasArabicLetters(found);
    } else if (isAmongArabic && found.length > 1) {
      parts.push(
        text.slice(written, index),
        <Text key={index} style={wholeStyle}>
          {found}
        </Text>,
      );
      written = index + found.length;
    }
  }
  return written > 0 ? [...parts, text.slice(written)] : text;
}

const wholeStyle = { display: 'inline-block' } as object as TextStyle;
