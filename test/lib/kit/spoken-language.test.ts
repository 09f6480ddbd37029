import { languageToSay } from '@/ui/kit/text/text-analysis';

test.each([
  ['Weekend Photographers', true, 'en'],
  ['Встреча в субботу', true, undefined], // which of its languages can't be told, and it isn't English
  ['مجتمع الأسواق', true, undefined],
  ['مجتمع الأسواق', false, 'ar'],
  ['See you at مقهى today', false, undefined],
] as const)('%s, in an interface that runs from the right: %s', (text, rtl, language) => {
  expect(languageToSay(text, rtl)).toBe(language);
});
