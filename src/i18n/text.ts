/** Letters, digits and directions in texts, without regard to the interface language. */

/** Invisible marks that set the direction of the text around or between them. */
export const LRM = '\u200e';
const RLM = '\u200f';
const LRI = '\u2066';
const RLI = '\u2067';
const PDI = '\u2069';
const ISOLATED = /\u2066[^\u2066\u2069]*\u2069/g;

const OVERRIDES = /[\u202a-\u202e]/g;

/** Overrides disguise a file's type: "invoice<override>fdp.exe" is shown as "invoiceexe.pdf". */
export const withoutOverrides = (text: string): string => text.replace(OVERRIDES, '');

const DIRECTION_MARKS = /[\u061c\u200e\u200f\u202a-\u202e\u2066-\u2069]/g;

/** The text as a reader would type it, without invisible direction marks. */
export const withoutDirectionMarks = (text: string): string => text.replace(DIRECTION_MARKS, '');

/** Includes the Korean and Braille blanks, which `\s` doesn't match. */
const BLANKS = /[\s\u115f\u1160\u2800\u3164\uffa0]+/g;

/** A file's name in one line, without the marks and long blanks that could hide its extension. */
export const fileNameInOneLine = (name: string): string =>
  withoutDirectionMarks(name).replace(BLANKS, ' ').trim();

export const hasOverrides = (text: string): boolean => text.search(OVERRIDES) >= 0;

export type TextDirection = 'rtl' | 'ltr' | 'auto';

const RTL_SCRIPT =
  /[\p{Script=Arabic}\p{Script=Hebrew}\p{Script=Syriac}\p{Script=Thaana}\p{Script=Nko}\p{Script=Adlam}]/u;
const ARABIC_LETTER = /(?=\p{L})\p{Script=Arabic}/u;

/** Writes Arabic-Indic and Extended Arabic-Indic digits as 0 to 9. */
export const toLatinDigits = (text: string): string =>
  text.replace(/[\u0660-\u0669\u06f0-\u06f9]/g, (digit) => String(digit.charCodeAt(0) & 15));

export const hasArabicLetters = (text: string): boolean => ARABIC_LETTER.test(text);

/** For the Latin font: the text has Latin or Cyrillic letters or digits, and no other letters. */
export const isLatinText = (text: string): boolean =>
  /[\p{Script=Latin}\p{Script=Cyrillic}0-9]/u.test(text) &&
  !/\p{Script_Extensions=Arabic}|[^\P{L}\p{Script=Latin}\p{Script=Cyrillic}]/u.test(text);

/** The direction of the first letter; signs, digits and emoji have none. */
export function textDirection(text: string): TextDirection {
  const letter = /\p{L}/u.exec(text);
  if (!letter) return 'auto';
  return RTL_SCRIPT.test(letter[0]) ? 'rtl' : 'ltr';
}

/** The direction that all letters share, otherwise "auto". */
export function commonDirection(text: string): TextDirection {
  const direction = textDirection(text);
  const isCommon = (text.match(/\p{L}/gu) ?? []).every(
    (letter) => RTL_SCRIPT.test(letter) === (direction === 'rtl'),
  );
  return isCommon ? direction : 'auto';
}

/** With `preferArabic`, one Arabic letter anywhere makes the paragraph right-to-left. */
export const paragraphDirection = (text: string, preferArabic: boolean): TextDirection =>
  preferArabic && hasArabicLetters(text) ? 'rtl' : textDirection(text);

/**
 * Android takes a paragraph's direction from its first strong character outside isolates. Returns
 * the mark to put before the text if that direction would be wrong.
 */
export function androidParagraphPrefix(text: string, direction: TextDirection): string {
  if (direction === 'auto' || text.trim() === '') return '';
  const strong = /[\u200e\u200f\u061c\p{L}]/u.exec(text.replace(ISOLATED, ''));
  const startsRtl =
    strong !== null && (/[\u200f\u061c]/.test(strong[0]) || RTL_SCRIPT.test(strong[0]));
  if (startsRtl === (direction === 'rtl')) return '';
  return direction === 'rtl' ? RLM : LRM;
}

/** A handle with its "@"; empty if unknown. */
export const withAt = (handle?: string | null): string => (handle ? `@${handle}` : '');

/** Isolates a left-to-right text from the text around it. */
export const isolateLtr = (text: string): string => LRI + text + PDI;

/** A handle that is shown on its own; undefined if unknown. */
export const handleLabel = (handle?: string | null): string | undefined =>
  handle ? isolateLtr(withAt(handle)) : undefined;
/** Isolates a right-to-left text from the text around it. */
export const isolateRtl = (text: string): string => RLI + text + PDI;

// Matches begin only at the start of a word or are limited to the length of real names. Otherwise a
// hostile text of thousands of letters would take quadratic time.
const LOCAL_PART = "(?<![\\p{L}\\p{N}\\p{M}])[\\p{L}\\p{N}\\p{M}.!#$%&'*+/=?^_`{|}~-]{1,64}";
const LABEL = '[\\p{L}\\p{N}\\p{M}-]+';
/** The regex source for e-mail addresses, without capture groups; needs the flag `u`. */
export const emailToken = `${LOCAL_PART}@${LABEL}(?:\\.${LABEL})+`;

const LINK_CHARACTER = `[^\\s<>"'\u060c\u061b\u061f\u2066-\u2069]`;
const IDENTIFIER = new RegExp(
  [
    ISOLATED.source,
    emailToken,
    '@[a-z0-9_]+',
    `(?:https?://|kelvor://|mailto:|www\\.)${LINK_CHARACTER}+`,
    `(?<![a-z0-9.-])(?:[a-z0-9-]+\\.)+[a-z]{2,}(?:[/?#]${LINK_CHARACTER}*)?`,
  ].join('|'),
  'giu',
);

const mayHoldIdentifiers = (text: string): boolean => /@|:\/\/|\.[a-z]/i.test(text);

/**
 * The direction of a user's text. Addresses, handles and links are left-to-right in every language,
 * so they count only in a text without other letters.
 */
export function contentDirection(text: string): TextDirection {
  const words = mayHoldIdentifiers(text) ? text.replace(IDENTIFIER, ' ') : text;
  const direction = textDirection(words);
  return direction === 'auto' ? textDirection(text) : direction;
}

/** Keeps addresses, handles and links readable inside a right-to-left text. */
export function isolateIdentifiers(text: string): string {
  if (!mayHoldIdentifiers(text)) return text;
  return text.replace(IDENTIFIER, (found) =>
    // Leaves out punctuation at the end, which belongs to the sentence.
    found.startsWith(LRI) ? found : found.replace(/^.*[^.,!?;:…)\]}]/su, isolateLtr),
  );
}

const PHONE_NUMBER = /\+\d[\d ()-]{5,20}\d/g;
const WITHOUT_BLANKS = /\S(.*\S)?/su;

/**
 * For right-to-left texts: keeps the order inside phone numbers and lines of numbers. Starts lines
 * without letters at the right, which Android would start at the left.
 */
export const isolateNumbers = (text: string): string =>
  text
    .split('\n')
    .map((line) => {
      if (/\p{L}/u.test(line)) return line.replace(PHONE_NUMBER, isolateLtr);
      return RLM + (/\d/.test(line) ? line.replace(WITHOUT_BLANKS, isolateLtr) : line);
    })
    .join('\n');

/** "Al-" of an Arabic name, however it is vowelled. */
const ARABIC_ARTICLE = /^[\u0627\u0671]\p{M}*\u0644\p{M}*(?=\p{Script=Arabic})/u;

/** Replaces line breaks with spaces; other whitespace stays. */
export const inOneLine = (text: string): string =>
  text.replace(/\s+/g, (blanks) => (blanks.includes('\n') ? ' ' : blanks));

/** One visible character: a letter with its marks, a flag, or an emoji with all its parts. */
const CHARACTER =
  /(?:[\u{1f1e6}-\u{1f1ff}]{2}|[^])(?:[\p{M}\u{1f3fb}-\u{1f3ff}\u{e0020}-\u{e007f}]|\u200d[^])*/gu;

/** Cuts a text to `most` UTF-16 units and adds "…", without splitting a visible character. */
export function cutText(text: string, most: number): string {
  if (text.length <= most) return text;
  let end = 0;
  for (const { 0: character, index } of text.matchAll(CHARACTER)) {
    if (index + character.length > most) break;
    end = index + character.length;
  }
  return `${text.slice(0, end).trimEnd()}…`;
}

/** Signs that are no initials, such as the dash in "Kelvor – Club" or a bracket. */
const SIGNS_BEFORE = /^[^\p{L}\p{N}\p{So}]+/u;

/** Shown in place of a picture: the first letters of the first two words. */
export function avatarInitials(name: string): string {
  const all = (name.trim() || '?').normalize('NFC').split(/\s+/u);
  const words = all.map((word) => word.replace(SIGNS_BEFORE, '')).filter(Boolean);
  return (words.length > 0 ? words : all)
    .slice(0, 2)
    .map((word) => word.replace(ARABIC_ARTICLE, '').match(CHARACTER)?.[0] ?? '')
    .join('');
}

/** The initials that fit in a circle: an emoji leaves no room for a second one. */
export function roundInitials(name: string): string {
  const initials = avatarInitials(name);
  return /\p{So}/u.test(initials) ? (initials.match(CHARACTER)?.[0] ?? '') : initials;
}

/** Both sides of a search go through this, so that spelling habits don't matter. */
export const normalizeCommunitySearch = (text: string): string =>
  toLatinDigits(text)
    .normalize('NFKD')
    .replace(/[\p{M}\u0640]/gu, '')
    .replace(/\u0671/g, '\u0627')
    .replace(/\u0649/g, '\u064a')
    .toLowerCase()
    .trim()
    .replace(/\s+/g, ' ');
