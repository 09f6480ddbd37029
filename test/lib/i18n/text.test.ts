/*
 * Checks the functions that prepare mixed Arabic, Hebrew and Latin text for display and search.
 * They find a reading direction, wrap numbers and addresses in invisible isolates, cut text, make
 * initials and fold spelling. The functions are called directly with strings, and most cases are
 * tables of an input and its exact result, invisible characters included.
 */
import * as text from '@/i18n/text';

const LRM = '\u200e';
const RLM = '\u200f';
/**
 * U+2066 opens a left-to-right isolate and U+2069 closes it, so the inner text keeps its order
 * without affecting its surroundings.
 */
const iso = (inner: string) => `\u2066${inner}\u2069`;

test('digits of every Arabic script become 0 to 9', () => {
  // Only digits change; the Arabic decimal sign between them stays.
  expect(text.toLatinDigits('٣٫٠ و۹۹ and 5')).toBe('3٫0 و99 and 5');
});

test.each([
  ['123 + 4.5 😀', 'auto', 'auto'],
  ['2 new messages', 'ltr', 'ltr'],
  ['(שלום) hello', 'rtl', 'rtl'],
  ['The word سلام means peace', 'ltr', 'rtl'],
  ['مرحبا Ann', 'rtl', 'rtl'],
  ['Привет', 'ltr', 'ltr'],
])('"%s" reads %s, in an Arabic interface %s', (words, direction, inArabic) => {
  expect(text.textDirection(words)).toBe(direction);
  expect(text.paragraphDirection(words, false)).toBe(direction);
  // In an Arabic interface a text that starts in Latin letters still reads right to left once it
  // contains Arabic ones, as the row with "peace" shows. Outside it, the result equals
  // `textDirection`.
  expect(text.paragraphDirection(words, true)).toBe(inArabic);
});

test.each([
  ['جيران الحي · ليلى أحمد: نعم، 5!', 'rtl'],
  ['Ann: hello 👍', 'ltr'],
  ['Ann: نعم', 'auto'],
  ['5 👍', 'auto'],
])('all letters of "%s" run %s', (words, direction) => {
  // One letter of the other direction is enough for `auto`, and so is having no letters at all.
  expect(text.commonDirection(words)).toBe(direction);
});

test.each([
  ['@layla مرحبا', 'rtl'],
  ['https://kelvor.example/a, انظر', 'rtl'],
  ['ann@kelvor.example: שלום', 'rtl'],
  ['@layla hello مرحبا', 'ltr'],
  ['مرحبا @layla', 'rtl'],
  ['@layla 123', 'ltr'],
  ['... 😀', 'auto'],
])('a message "%s" reads %s', (words, direction) => {
  expect(text.contentDirection(words)).toBe(direction);
});

test.each([
  ['هاتفي +966 50 123 4567 الآن', `هاتفي ${iso('+966 50 123 4567')} الآن`],
  ['السعر:\n 2417 - 2420 \n👍', `السعر:\n${RLM} ${iso('2417 - 2420')} \n${RLM}👍`],
  ['من 10:00 إلى 12:00', 'من 10:00 إلى 12:00'],
])('numbers in "%s" stay in order', (words, shown) => {
  // A line without letters has no direction of its own, so it gets a right-to-left mark after the
  // line break. Times such as 10:00 need no isolate.
  expect(text.isolateNumbers(words)).toBe(shown);
});

test.each([
  ['مرحبا', 'ltr', LRM],
  ['مرحبا', 'rtl', ''],
  [`${iso('ann@kelvor.example')} مرحبا`, 'rtl', ''],
  ['123', 'rtl', RLM],
  ['123', 'ltr', ''],
  [`${RLM}Ann`, 'rtl', ''],
  ['Ann', 'auto', ''],
] as const)(
  '"%s" as %s text gets a direction mark on Android only if needed',
  (words, direction, mark) => {
    // The mark depends on the first letter outside isolates: the isolated address before `مرحبا`
    // is skipped. Digits alone fall back to left to right, so only `rtl` needs a mark for them.
    expect(text.androidParagraphPrefix(words, direction)).toBe(mark);
  },
);

test.each([
  ['Ann & Žofie, 24 €', true],
  ['Борис', true],
  ['42', true],
  ['…', false],
  ['Ann سلام', false],
  ['Ann، Bob', false],
  ['٣ ann', false],
  ['你好 Ann', false],
])('the Latin font alone draws "%s": %s', (words, expected) => {
  // One character outside the Latin font's range makes the whole text `false`, even an Arabic
  // comma or a lone ellipsis.
  expect(text.isLatinText(words)).toBe(expected);
});

test('Arabic punctuation and digits don’t count as Arabic letters', () => {
  expect(text.hasArabicLetters('1، ٣؟')).toBe(false);
  expect(text.hasArabicLetters('x ى')).toBe(true);
});

test.each([
  ['راسل ann.lee+1@mail.kelvor.example.', `راسل ${iso('ann.lee+1@mail.kelvor.example')}.`],
  ['اكتب إلى @ann_1!', `اكتب إلى ${iso('@ann_1')}!`],
  ['(HTTPS://kelvor.example/a?b=1)، نعم', `(${iso('HTTPS://kelvor.example/a?b=1')})، نعم`],
  ['زر kelvor.example/ab# الآن', `زر ${iso('kelvor.example/ab#')} الآن`],
  ['a@b.cd/e@f.gh', `${iso('a@b.cd')}/${iso('e@f.gh')}`],
  ['بلا عناوين: 3.5 و«نعم».', 'بلا عناوين: 3.5 و«نعم».'],
])('addresses stay in one piece: %s', (words, isolated) => {
  expect(text.isolateIdentifiers(words)).toBe(isolated);
  // A second pass must find nothing to wrap, so text that is already isolated can go through
  // again.
  expect(text.isolateIdentifiers(isolated)).toBe(isolated);
});

test('a message made to be slow is read in time', () => {
  const started = performance.now();
  // These long runs almost form addresses. A pattern that backtracks would retry them from every
  // position, so its time would grow much faster than the length.
  text.isolateIdentifiers(
    `${'a'.repeat(20_000)} @ ${'a.'.repeat(10_000)} ${'www.'.repeat(5_000)} www${'.'.repeat(20_000)}a`,
  );
  expect(performance.now() - started).toBeLessThan(20_000); // a slow one takes minutes
});

test.each([
  ['hello', 5, 'hello'],
  ['hello there', 6, 'hello…'],
  ['go 👍🏽!', 6, 'go…'],
  ['👩‍👩‍👧🇸🇦🇸🇦', 14, '👩‍👩‍👧🇸🇦…'],
  ['cafe\u0301s', 4, 'caf…'],
])('"%s" cut to %d is %s', (words, most, shown) => {
  // The limit counts UTF-16 units and includes the ellipsis. With 14, the family (8), one flag (4)
  // and the ellipsis make 13; another flag would make 17. An emoji that doesn't fit is dropped
  // whole, with the space before it.
  expect(text.cutText(words, most)).toBe(shown);
});

test.each([
  ['   ', '?'],
  ['ann  Marie lee', 'aM'],
  ['😀 Ann', '😀A'],
  ['الأمير السعيد', 'أس'],
  ['ٱلنور', 'ن'],
  ['ال', 'ا'],
  ['e\u0301mile', 'é'],
  ['Sam – the (second) one', 'St'],
  ['🇸🇦 (دورة)', '🇸🇦د'],
  ['؟', '؟'],
])('without a picture "%s" is shown as %s', (name, initials) => {
  // The first two words that have a letter or emoji count, without the Arabic article, unless the
  // article is the whole name. The expected text is normalised because `toBe` tells a composed é
  // from e plus an accent.
  expect(text.avatarInitials(name)).toBe(initials.normalize('NFC'));
});

test.each([
  ['🏡 العائلة', '🏡'],
  ['العائلة 🏡', 'ع'],
  ['👩‍👩‍👧', '👩‍👩‍👧'],
  ['Ann Lee', 'AL'],
])('in a circle "%s" is shown as %s', (name, shown) => {
  // A leading emoji stands alone, while one after the first letter is left out. Latin names keep
  // two letters.
  expect(text.roundInitials(name)).toBe(shown);
});

test.each([
  ['  Café \n  CRÈME ٣ ', 'cafe creme 3'],
  ['أحمد', 'احمد'],
  ['مُوسـى', 'موسي'],
])('a search reads "%s" as "%s"', (written, found) => {
  // Both the query and the searched text can differ in case, accents, spacing, digits, vowel
  // marks, stretched letters or the form of alef and still match.
  expect(text.normalizeCommunitySearch(written)).toBe(found);
});
