/*
 * Checks three functions on the same texts: textRuns splits a text into plain, link and mention
 * runs, firstUrl gives the address to open, and mayHaveLinks tells whether splitting is worth it.
 */
import { firstUrl, mayHaveLinks, textRuns } from '@/ui/message/text-links';

/** Links in <>, mentions in []. */
const marked = (text: string) =>
  textRuns(text)
    .map((run) => ({ text: run.text, link: `<${run.text}>`, mention: `[${run.text}]` })[run.kind])
    .join('');

// Punctuation and a closing bracket at the end stay outside a link, in Arabic too, and so do the
// invisible characters that change the direction of text. A host needs a dot. Mentions take 32
// characters at most, and two are too few.
test.each([
  ['see www.a.b/c.', 'see <www.a.b/c>.', 'https://www.a.b/c'],
  ['(https://a.b/c)', '(<https://a.b/c>)', 'https://a.b/c'],
  ['(https://a.b/(c).', '(<https://a.b/(c>).', 'https://a.b/(c'],
  ['WWW.A.b', '<WWW.A.b>', 'https://WWW.A.b'],
  ['اقرأ https://a.b/c، ثم', 'اقرأ <https://a.b/c>، ثم', 'https://a.b/c'],
  ['هل رأيت https://a.b/c؟', 'هل رأيت <https://a.b/c>؟', 'https://a.b/c'],
  ['\u2066https://a.b/c\u2069', '\u2066<https://a.b/c>\u2069', 'https://a.b/c'],
  ['https://a.b/\u202egnp.c', '<https://a.b/>\u202egnp.c', 'https://a.b/'],
  ['http://a and http://b.c', 'http://a and <http://b.c>', 'http://b.c'],
  ['https://a.b/@ann', '<https://a.b/@ann>', 'https://a.b/@ann'],
  ['ann@a.b, @ann_1!', 'ann@a.b, [@ann_1]!', null],
  ['ab@ann', 'ab[@ann]', null],
  ['@an', '@an', null],
  [`@${'a'.repeat(40)}`, `[@${'a'.repeat(32)}]aaaaaaaa`, null],
])('finds links and mentions in "%s"', (text, runs, first) => {
  expect(marked(text)).toBe(runs);
  expect(firstUrl(text)).toBe(first);
  expect(mayHaveLinks(text)).toBe(runs !== '@an');
});
