/*
 * Checks how texts are looked up, filled in, pluralised and formatted in each interface language.
 * The language is fixed when `@/i18n` is loaded, so the tests load the module through `inThe` for
 * the language they need and call the result. One test instead watches which text tables get read.
 */
import type * as I18n from '@/i18n';
import { inLanguage } from '../../in-language';

/**
 * The `require` has to run inside the callback, while the language is set. The `import type` above
 * loads nothing, so it can't fix a language too early.
 */
const inThe = (language: string): typeof I18n => inLanguage(language, () => require('@/i18n'));
const english = inThe('en');

test('a text inserts its values, with numbers in the language’s format', () => {
  expect(english.t('chat.askId', { name: 'سلمى ٣' })).toBe('Ask سلمى 3');
  // `tDynamic` accepts values the text has no place for, such as `other`, and leaves a placeholder
  // without a value as it is.
  expect(english.tDynamic('chat.askId', { name: 1234, other: 1 })).toBe('Ask 1,234');
  expect(english.tDynamic('chat.askId')).toBe('Ask {name}');
});

test('an unknown key from the server is shown as words', () => {
  expect(inThe('ar').tDynamic('deviceLink.smart_watch')).toBe('smart watch');
  // `toString` exists on every plain object, so a lookup that didn't check for own keys would
  // return a function here.
  expect(english.tDynamic('deviceLink.toString')).toBe('toString');
  expect(english.isTextKey('deviceLink.smart_watch')).toBe(false);
});

test('a text can be taken from another language', () => {
  expect(english.translateForLanguage('ar', 'language.ar')).toBe('العربية');
  expect(english.translateForLanguage('fr', 'chat.askId', { name: 'Zoé' })).toContain('Zoé');
});

test('only the texts of the current language are loaded at start-up', () => {
  const read: string[] = [];
  inLanguage('en', () => {
    for (const language of ['ar', 'en', 'fr', 'es']) {
      const file = `@/i18n/texts/${language}`;
      // The factory runs when a table is first required, so `read` records real loads in order
      // while the code still gets the true texts.
      jest.doMock(file, () => (read.push(language), jest.requireActual(file)));
    }
    const server = require('@/i18n/server') as typeof import('@/i18n/server');
    server.systemMessageText('دخل الجروب', 'Ann');
    require('@/lib/error-texts').errText(new Error());
  });
  for (const language of ['ar', 'en', 'fr', 'es']) jest.dontMock(`@/i18n/texts/${language}`);
  expect(read).toEqual(['en']);
});

const COUNTS = [
  0, 1, 1.5, 2, 2.5, 3, 10, 11, 99, 100, 101, 102, 103, 111, 1_000, 1e6, 1_000_001, 2e6, -1, 0.5,
];

test.each(['ar', 'en', 'fr', 'es'])('%s picks plural forms by the language’s rules', (language) => {
  const rules = new Intl.PluralRules(language);
  const { pluralCategory } = inThe(language);
  // The counts include fractions, negatives and whole millions, because French and Spanish have a
  // separate form for the latter and Arabic looks at the last two digits.
  expect(COUNTS.map(pluralCategory)).toEqual(COUNTS.map((n) => rules.select(n)));
});

test('zero has a text of its own where there is one', () => {
  const forms = { one: 'count.votesOne', other: 'count.votesOther' } as const;
  expect(english.plural(0, { zero: 'count.votesZero', ...forms })).toBe('No votes yet');
  expect(english.plural(0, forms)).toBe('0 votes');
  expect(english.plural(1, forms)).toBe('1 vote');
  expect(english.plural(1234, forms)).toBe('1,234 votes');
  const french = inThe('fr');
  // French counts 0 as singular, so without a `zero` text it takes the `one` form, unlike English.
  expect(french.plural(0, forms)).toBe(french.t('count.votesOne'));
});

test('numbers follow the language’s format, in Latin digits', () => {
  expect(['ar', 'en', 'fr', 'es'].map((language) => inThe(language).formatNumber(12345.5))).toEqual(
    ['12,345.5', '12,345.5', '12\u00a0345,5', '12.345,5'],
  );
  expect(english.formatNumber(0.25, { style: 'percent' })).toBe('25%');
});
