import { cutText } from '@/i18n/text';

/**
 * Whether a title has Latin and Arabic letters. Platforms cut these in the wrong place, so they are
 * shortened here.
 */

export const hasMixedTitle = (text: string): boolean =>
  /\p{Script=Latin}/u.test(text) && /(?=\p{L})\p{Script=Arabic}/u.test(text);

const ELLIPSIS = '…';

/** The end of the last whole letter before the limit. Letters keep their marks. */
function lastWholeLetter(text: string, limit: number): number {
  let end = 0;
  for (const { 0: letter, index } of text.matchAll(/\P{M}\p{M}*/gu)) {
    if (index + letter.length > limit) break;
    end = index + letter.length;
  }
  return end;
}

/** Shortens a line of which only `shown` fits. The result may still be too long. */
export function fillLine(text: string, shown: string): string {
  const whole = text.replace(/…$/, '');
  return cutText(whole, Math.min(shown.length, whole.length) - 1);
}

/** A longer last word, such as a link, is cut and not left out: its line would be nearly empty. */
const LONGEST_LEFT_OUT = 20;

/**
 * Like `fillLine`, for a title of which only these lines fit. It ends with a whole word, unless
 * that is very long.
 */
export function shortenTitle(text: string, shownLines: readonly string[]): string {
  const shown = shownLines
    .join('')
    .replace(/^[\u200e\u200f]/, '')
    .replace(/[\u2066\u2069]/g, '');
  const base = text.replace(/[\u2066\u2069]/g, '').replace(/…$/, '');
  let cut = Math.min(shown.length, base.length);
  if (cut === base.length || !/\s/u.test(base.charAt(cut))) {
    const [words = ''] = /^.*\s/su.exec(base.slice(0, cut)) ?? [];
    const whole = cut - words.length > LONGEST_LEFT_OUT ? 0 : words.trimEnd().length;
    cut = whole || lastWholeLetter(base, Math.min(cut, base.length - 1));
  }
  return (
    base
      .slice(0, cut)
      .trimEnd()
      .replace(/(?<!\s)\s+[|·–—-]$/u, '') + ELLIPSIS
  );
}
