/** Every text the user sees comes from here, in the language fixed at start-up. */
import { direction, type Language, lang, locale } from './language';
import { contentDirection, toLatinDigits } from './text';
import { textTable } from './texts';
import type { en } from './texts/en';
import type { Placeholders, TextKey } from './texts/translation';

export * from './language';
export { textDirection, toLatinDigits } from './text';
export type { TextKey };

/** The direction of a user's text. A text without letters follows the layout. */
export function contentFlow(text: string): 'rtl' | 'ltr' {
  const own = contentDirection(text);
  return own === 'auto' ? direction : own;
}

/** Numbers are written by `formatNumber`, so pass years and codes as strings. */
export type TextParams = Readonly<Record<string, string | number>>;

type Names<Key extends TextKey> = Placeholders<(typeof en)[Key]>;

/** One value for each placeholder; any values if the key isn't known at compile time. */
export type ParamsOf<Key extends TextKey> = TextKey extends Key
  ? [params?: TextParams]
  : [Names<Key>] extends [never]
    ? []
    : [params: Readonly<Record<Names<Key>, string | number>>];

export type PluralCategory = 'zero' | 'one' | 'two' | 'few' | 'many' | 'other';
export interface PluralForms extends Partial<Record<PluralCategory, TextKey>> {
  other: TextKey;
}

const textIn = (language: Language, key: string): string | undefined => {
  const table = textTable(language);
  return Object.hasOwn(table, key) ? table[key as TextKey] : undefined;
};

export const isTextKey = (key: string): key is TextKey => textIn(lang, key) !== undefined;

/** Names a missing text by the end of its key, which is often a word of the server's. */
const lastWords = (key: string): string => key.slice(key.lastIndexOf('.') + 1).replace(/_/g, ' ');

const written = (value: string | number | undefined): string =>
  typeof value === 'number' ? formatNumber(value) : String(value);

function translate(language: Language, key: string, params: TextParams = {}): string {
  const text = textIn(language, key) ?? textIn('en', key) ?? lastWords(key);
  return toLatinDigits(
    text.replace(/\{([A-Za-z][A-Za-z0-9_]*)\}/g, (placeholder, name: string) =>
      Object.hasOwn(params, name) ? written(params[name]) : placeholder,
    ),
  );
}

export const t = <Key extends TextKey>(key: Key, ...[params]: ParamsOf<Key>): string =>
  translate(lang, key, params);

/** For keys built from a server's value, which this version may not know. */
export const tDynamic = (key: string, params?: TextParams): string => translate(lang, key, params);

export const translateForLanguage = <Key extends TextKey>(
  language: Language,
  key: Key,
  ...[params]: ParamsOf<Key>
): string => translate(language, key, params);

/** The cardinal plural rules of our languages; phones have no `Intl.PluralRules`. */
export function pluralCategory(n: number): PluralCategory {
  const size = Math.abs(n);
  if (lang === 'ar') {
    if (size === 0) return 'zero';
    if (size === 1) return 'one';
    if (size === 2) return 'two';
    const lastTwo = size % 100;
    if (!Number.isInteger(size) || lastTwo < 3) return 'other';
    return lastTwo <= 10 ? 'few' : 'many';
  }
  if (lang === 'fr' ? size < 2 : size === 1) return 'one';
  return lang !== 'en' && size !== 0 && size % 1_000_000 === 0 ? 'many' : 'other';
}

/** The text for `n` things. 0 takes the zero form in every language that has one. */
export function plural(n: number, forms: PluralForms): string {
  const key = (n === 0 && forms.zero) || (forms[pluralCategory(n)] ?? forms.other);
  return t(key, { count: n });
}

const formatters = new Map<string, Intl.NumberFormat>();

export function formatNumber(n: number, options?: Intl.NumberFormatOptions): string {
  // Most numbers are small and whole, and look the same in all our languages.
  if (!options && Number.isInteger(n) && n >= 0 && n < 1000) return String(n);
  const key = JSON.stringify(options ?? {});
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.NumberFormat(locale, options);
    formatters.set(key, formatter);
  }
  // In lines with Arabic, the font almost hides the narrow space in French thousands.
  return toLatinDigits(formatter.format(n)).replace(/\u202f/g, '\u00a0');
}
