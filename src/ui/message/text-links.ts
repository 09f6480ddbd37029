/** Links, e-mail addresses and mentions in what people write. */
import { emailToken } from '@/i18n/text';

/** Characters that end a link. Some are invisible marks, which are copied with shown text. */
const OUTSIDE = `\\s<>"'\u060c\u061b\u200e\u200f\u202a-\u202e\u2066-\u2069`;
/** Punctuation at the end belongs to the sentence, not to the link. */
const LINK = `(?:https?://|www\\.)[^${OUTSIDE}]+[^${OUTSIDE}.,!?:)\\]\u061f]`;
const FIRST_LINK = new RegExp(LINK, 'i');
const ALL_LINKS = new RegExp(LINK, 'gi');

const ANYTHING = /https?:\/\/|www\.|@[a-z0-9_]{3}/i;

const NAMES = new RegExp(`(${emailToken})|@([A-Za-z0-9_]{3,32})`, 'gu');

/** A quick check: most messages have no links. */
export const mayHaveLinks = (text: string): boolean => ANYTHING.test(text);

/** The address that a written link opens. */
const linkAddress = (link: string): string => (/^www\./i.test(link) ? `https://${link}` : link);

/** The address of the first link; null when there is none. */
export function firstUrl(text: string | null | undefined): string | null {
  const link = FIRST_LINK.exec(text ?? '');
  return link && linkAddress(link[0]);
}

export type TextRun =
  | { kind: 'text'; text: string }
  | { kind: 'link'; text: string; url: string }
  | { kind: 'mention'; text: string; name: string };

/** Splits a text into the matches and the text between them. */
function cut(text: string, pattern: RegExp, run: (found: RegExpMatchArray) => TextRun): TextRun[] {
  const runs: TextRun[] = [];
  let end = 0;
  for (const found of text.matchAll(pattern)) {
    runs.push({ kind: 'text', text: text.slice(end, found.index) }, run(found));
    end = found.index + found[0].length;
  }
  return [...runs, { kind: 'text', text: text.slice(end) }];
}

const cutAtLinks = (text: string) =>
  cut(text, ALL_LINKS, ([link]) => ({ kind: 'link', text: link, url: linkAddress(link) }));

/** E-mail addresses are matched first, so that their "@" starts no mention. These stay text. */
const cutAtMentions = (text: string) =>
  cut(text, NAMES, ([found, address, name]) =>
    address || !name ? { kind: 'text', text: found } : { kind: 'mention', text: found, name },
  );

export const textRuns = (text: string): TextRun[] =>
  cutAtLinks(text)
    .flatMap((run) => (run.kind === 'text' ? cutAtMentions(run.text) : [run]))
    .filter((run) => run.text !== '');
