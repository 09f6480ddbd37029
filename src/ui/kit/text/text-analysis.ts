/**
 * What must be known about a text to render it. Cached, since the same short texts are rendered
 * again and again.
 */
import type { Language } from '@/i18n/language';
import {
  androidParagraphPrefix,
  contentDirection,
  hasArabicLetters,
  isLatinText,
  isolateIdentifiers,
  isolateNumbers,
  paragraphDirection,
  type TextDirection,
  toLatinDigits,
} from '@/i18n/text';
import type { FontWeight } from '../look/fonts';

const countOf = (letters: RegExp, text: string): number => text.match(letters)?.length ?? 0;
const ARABIC = /(?=\p{L})\p{Script=Arabic}/gu;
const LATIN = /\p{Script=Latin}/gu;
const LATIN_OR_CYRILLIC = /[\p{Script=Latin}\p{Script=Cyrillic}]/gu;

/**
 * Whether most letters are Latin or Cyrillic. The Arabic fonts have heavier Latin letters: with a
 * single Arabic word, the whole text would look bold.
 */
function isMostlyLatin(text: string): boolean {
  const latin = countOf(LATIN_OR_CYRILLIC, text);
  return latin > 0 && latin > countOf(ARABIC, text);
}

/**
 * The language in which to say a text, if it isn't the interface's. Most of its letters decide.
 * Languages with Latin letters can't be told apart, so they count as English.
 */
export function languageToSay(text: string, rtl: boolean): Language | undefined {
  if (!rtl && !hasArabicLetters(text)) return undefined;
  const arabic = countOf(ARABIC, text);
  const latin = countOf(LATIN, text);
  if (rtl) return latin > arabic ? 'en' : undefined;
  return arabic > latin ? 'ar' : undefined;
}

export interface TextAnalysis {
  /** With digits 0 to 9. In Arabic text, each address, handle, link and number is held together. */
  text: string;
  arabic: boolean;
  /** Arabic and Latin letters in one text. */
  mixed: boolean;
  writingDirection: TextDirection;
  /** Use a font of Latin and Cyrillic letters. Other letters in the text come from another font. */
  latin: boolean;
  /** Set if a screen reader would use the wrong language. */
  language?: Language;
  /** The mark that some platforms need before the text to give it its direction. */
  prefix: string;
}

export const normalizeText = (text: string): string => toLatinDigits(text).normalize('NFC');

/** More than fits a line of the widest window. */
const LETTERS_OF_LINE = 1000;

/** The part of a text that fits so many lines. Laying out an endless name would block a list. */
export function withinLines(text: string, lines = Infinity): string {
  const most = (lines || Infinity) * LETTERS_OF_LINE;
  return text.length > most ? text.slice(0, most) : text;
}

function analyse(
  raw: string,
  rtl: boolean,
  wantsPrefix: boolean,
  isContent: boolean,
  explicit?: TextDirection,
): TextAnalysis {
  const plain = normalizeText(raw);
  const own = isContent ? contentDirection(plain) : paragraphDirection(plain, rtl);
  const writingDirection = explicit ?? own;
  const arabic = hasArabicLetters(plain);
  const whole = arabic ? isolateIdentifiers(plain) : plain;
  const text = isContent && writingDirection === 'rtl' ? isolateNumbers(whole) : whole;
  return {
    text,
    arabic,
    mixed: arabic && /\p{Script=Latin}/u.test(plain),
    writingDirection,
    latin: isLatinText(plain) || isMostlyLatin(plain),
    language: languageToSay(plain, rtl),
    prefix: wantsPrefix ? androidParagraphPrefix(text, writingDirection) : '',
  };
}

const KEPT = 512;
const LONGEST_KEPT = 512;
/** The least recently used first. */
const analyses = new Map<string, TextAnalysis>();

export function describeText(
  text: string,
  weight: FontWeight,
  rtl: boolean,
  wantsPrefix: boolean,
  isContent: boolean,
  explicit?: TextDirection,
  mayKeep = true,
): TextAnalysis {
  if (!mayKeep || text.length > LONGEST_KEPT) {
    return analyse(text, rtl, wantsPrefix, isContent, explicit);
  }
  const flags = `${Number(rtl)}${Number(wantsPrefix)}${Number(isContent)}`;
  const key = `${weight}:${flags}:${explicit ?? ''}:${text}`;
  let analysis = analyses.get(key);
  if (analysis) {
    analyses.delete(key);
  } else {
    analysis = analyse(text, rtl, wantsPrefix, isContent, explicit);
    const [oldest] = analyses.keys();
    if (analyses.size >= KEPT && oldest !== undefined) analyses.delete(oldest);
  }
  analyses.set(key, analysis);
  return analysis;
}
