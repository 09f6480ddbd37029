/*
 * Checks which language code a text gets for speech: it depends on the script and the interface's
 * direction, and mixed scripts give none.
 */
import { languageToSay } from '@/ui/kit/text/text-analysis';

test.each([
  ['Weekend Photographers', true, 'en'],
  ['Встреча в субботу', true, undefined], // not English, but its language can't be told
  ['مجتمع الأسواق', true, undefined],
  ['مجتمع الأسواق', false, 'ar'],
  ['See you at مقهى today', false, undefined],
] as const)('"%s" (right-to-left interface: %s) is spoken as %s', (text, rtl, language) => {
  expect(languageToSay(text, rtl)).toBe(language);
});
