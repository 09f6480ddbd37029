/*
 * Checks how amounts and prices typed with the separators of different countries become plain
 * decimal strings. Each text is read twice: as a whole, as if pasted, and after `typedNumber` has
 * processed it key by key. The last test goes the other way, from a number to field text and back.
 */
import { type NumberKind, plainNumber, typedNumber } from '@/i18n/typed-number';
import { inLanguage } from '../../in-language';

/** Types the text key by key, as in a field. */
const typedByKeys = (text: string, kind: NumberKind) =>
  text.split('').reduce((field, key) => typedNumber(field + key, kind), '');

test.each<[typed: string, amount: string | null]>([
  ['9,99', '9.99'],
  ['9.5', '9.5'],
  ['1,000', '1000'],
  ['$1,234,567.50', '1234567.50'],
  ['10,00', '10.00'],
  ['1.000,50', '1000.50'],
  ['1.234.567', '1234567'],
  ['١٬٠٠٠', '1000'],
  ['١٫٠٠٠', '1000'],
  ['١٫٥', '1.5'],
  ['١٬٠٠٠٫٥٠', '1000.50'],
  ['1.000', null],
  ['0,125', null],
])('%s dollars are %s', (typed, amount) => {
  // Dollars have at most two decimals, so `1,000` must be grouped and `9,99` must be a decimal.
  // `1.000` and `0,125` give `null` rather than a guess.
  expect(plainNumber(typed, 'dollars')).toBe(amount);
  // Each key is added to the field's previous result, so no step may lose what a later key needs:
  // `1.000` alone is unreadable, but `1.000,50` is 1000.50.
  expect(plainNumber(typedByKeys(typed, 'dollars'), 'dollars')).toBe(amount);
});

test.each<[typed: string, price: string | null]>([
  ['65,000', null],
  ['65.000', '65.000'],
  ['1,0850', '1.0850'],
  ['0,085', '0.085'],
  ['١٫٠٨٥', '1.085'],
  ['1,234,567', '1234567'],
  ['65,000.5', '65000.5'],
  ['65 000', '65000'],
  ['65.123,5', '65123.5'],
  ['1.234.567', '1234567'],
  ['$1,950.25', '1950.25'],
  ['1\u202f950,25\u00a0US$', '1950.25'],
  ['\u200e2,5%', '2.5'],
])('a price of %s is %s', (typed, price) => {
  // Prices may have three decimals, so `65,000` is ambiguous and gives `null`. A leading zero
  // rules out grouping (`0,085`), a repeated separator must be grouping, and of two different ones
  // the last is the decimal sign.
  expect(plainNumber(typed, 'exact')).toBe(price);
  expect(plainNumber(typedByKeys(typed, 'exact'), 'exact')).toBe(price);
});

test.each([
  ['en', ['9.9', '1234.5', '1.085', '0', '0.0000001']],
  ['ar', ['9.9', '1234.5', '1.085', '0', '0.0000001']],
  ['fr', ['9,9', '1234,5', '1,0850', '0', '0,0000001']],
  ['es', ['9,9', '1234,5', '1,0850', '0', '0,0000001']],
])(
  'fields in "%s" show numbers as people type them there, and read them back unchanged',
  (lang, texts) => {
    const typing = inLanguage(lang, () => require('@/i18n/typed-number') as Typing);
    const numbers = [9.9, 1234.5, 1.085, 0, 1e-7];
    // 1.085 gets an extra zero in French and Spanish, since `1,085` could also mean a thousand.
    // 1e-7 is written out without an exponent.
    expect(numbers.map(typing.numberToType)).toEqual(texts);
    expect(texts.map((text) => Number(plainNumber(text, 'exact')))).toEqual(numbers);
  },
);

type Typing = typeof import('@/i18n/typed-number');
