/*
 * Pins how times, numbers, amounts and counted things are written in Arabic, English, French and
 * Spanish. The formatting modules are loaded once per language, so the results can be compared
 * side by side, while a frozen clock settles what today means. Later tests replace parts of `Intl`
 * to show that the output doesn't depend on how complete the platform's version is; they have to
 * restore it, since it is shared by the whole file.
 */
import type * as Format from '@/i18n/format';
import { cents, dollars, micros } from '@/lib/records/money';
import { inLanguage } from '../../in-language';

/**
 * The modules are required inside the callback, so they load while the given language is in force.
 */
const inThe = (language: string) =>
  inLanguage(language, () => ({
    ...(require('@/i18n/format') as typeof Format),
    ...(require('@/lib/currency') as typeof import('@/lib/currency')),
  }));
const ar = inThe('ar');
const en = inThe('en');
const fr = inThe('fr');
const es = inThe('es');

/** Local time; the tests' zone has summer time. */
const at = (year: number, month: number, day: number, hour = 12, minute = 0): number =>
  new Date(year, month - 1, day, hour, minute).getTime();
/**
 * Makes no-break spaces plain where a test isn't about the kind of space.
 */
const spaces = (text: string) => text.replace(/[\u00a0\u202f]/g, ' ');

/** The clocks went forward that night. */
const NOW = at(2026, 3, 29, 10);
beforeEach(() => jest.useFakeTimers({ now: NOW }));
afterEach(() => jest.useRealTimers());

// Calendar days count, not spans of 24 hours: 23:59 of the evening before is about nine hours ago
// and still reads "Yesterday". Weekday names stop after five days, and a future day gets its date.
test.each([
  ['no time', undefined, ''],
  ['this midnight', at(2026, 3, 29, 0), '12:00 AM'],
  ['a minute earlier', at(2026, 3, 28, 23, 59), 'Yesterday'],
  ['two days ago', at(2026, 3, 27), 'Friday'],
  ['five days ago', at(2026, 3, 24, 0), 'Tuesday'],
  ['six days ago', at(2026, 3, 23, 23), '3/23'],
  ['tomorrow', at(2026, 3, 30, 0), '3/30'],
])('the chat list’s date for %s', (_, time, label) => {
  expect(spaces(en.listTime(time))).toBe(label);
});

test('a timeline names its days, with the year if it isn’t the current one', () => {
  expect(en.dayLabel(at(2026, 3, 29, 23))).toBe('Today');
  expect(en.dayLabel(at(2026, 3, 28, 0))).toBe('Yesterday');
  expect(en.dayLabel(at(2026, 1, 5))).toBe('Monday, January 5');
  expect(fr.dayLabel(at(2025, 12, 31))).toBe('mercredi 31 décembre 2025');
  expect(en.sameDay(at(2026, 3, 29, 0), at(2026, 3, 29, 23, 59))).toBe(true);
  // The same day and month of another year is a different day.
  expect(en.sameDay(at(2026, 3, 29), at(2025, 3, 29))).toBe(false);
});

test('the time of day follows the language', () => {
  const afternoon = at(2026, 3, 1, 15, 5);
  expect([en, fr, es].map(({ clock }) => spaces(clock(afternoon)))).toEqual([
    '3:05 PM',
    '15:05',
    '15:05',
  ]);
  // Arabic uses the 12-hour clock with Latin digits. Midnight is 12 with the morning letter and
  // noon is 12 with the other one, so 0:05 must not become 0:05 or lose its letter.
  expect(ar.clock(at(2026, 3, 1, 0, 5))).toBe('12:05\u00a0ص');
  expect(ar.clock(at(2026, 3, 1, 12))).toBe('12:00\u00a0م');
});

test('a French time looks the same alone and beside a date', () => {
  const time = at(2026, 1, 2, 8, 46);
  expect(fr.clock(time)).toBe('8:46');
  // The space before the 8 in the pattern rules out "08:46", which would differ from the time
  // alone.
  expect(fr.dateTime(time, { dateStyle: 'medium', timeStyle: 'short' })).toMatch(/ 8:46$/);
});

test('an Arabic date keeps the letter for morning or evening', () => {
  // A fixed platform text makes the cleaning visible: Arabic digits become Latin ones, the narrow
  // space becomes a usual no-break space, and the invisible right-to-left mark goes, but the
  // letter stays.
  const platform = jest.spyOn(Intl, 'DateTimeFormat').mockReturnValue({
    format: () => '١٧ مارس، ٣:٠٥\u202f\u200fم',
  } as unknown as Intl.DateTimeFormat);
  expect(ar.dateTime(NOW, { dateStyle: 'medium', timeStyle: 'short' })).toBe(
    '17 مارس، 3:05\u00a0م',
  );
  platform.mockRestore();
});

// 1.8e18 is beyond the 8.64e15 milliseconds that a `Date` can hold, where formatting would throw.
// Zero counts as unknown too, not as 1970.
test.each([NaN, 1.8e18, -Infinity, null, 0])(
  'an unknown or impossible time (%d) is shown as nothing',
  (time) => {
    for (const each of [ar, en]) {
      expect([each.clock(time), each.dayLabel(time), each.listTime(time)].join('')).toBe('');
    }
  },
);

test('percentages and ratios follow the language', () => {
  const written = [en, fr, es, ar].map(({ percentage, ratioToOne }) => [
    percentage(80),
    percentage(11.351, { precision: 2, showPositive: true }),
    percentage(-0.001, { precision: 2, showPositive: true }),
    ratioToOne(1.5),
  ]);
  expect(written).toEqual([
    ['80%', '+11.35%', '0.00%', '1:1.5'],
    ['80\u00a0%', '+11,35\u00a0%', '0,00\u00a0%', '1:1,5'],
    ['80\u00a0%', '+11,35\u00a0%', '0,00\u00a0%', '1:1,5'],
    ['80%', '+11.35%', '0.00%', '1:1.5'].map((text) => `\u2066${text}\u2069`),
  ]);
});

test('counted things take the right plural form', () => {
  expect([0, 1, 2, 1234].map((n) => en.countLabel(n, 'votes'))).toEqual([
    'No votes yet',
    '1 vote',
    '2 votes',
    '1,234 votes',
  ]);
  expect(en.people(3, 'channel')).toBe('3 subscribers');
  expect(en.people(3, 'group')).toBe('3 members');
  const arabic = [0, 1, 2, 3, 11, 100].map((n) => ar.countLabel(n, 'day'));
  // Arabic has six plural categories, and these numbers hit each one once. Six different texts
  // therefore prove that no form is missing or shared.
  expect(new Set(arabic).size).toBe(6);
  // From a million on, French and Spanish put "de" before the noun, a plural category of its own.
  expect([fr, es].map(({ members }) => spaces(members(1_000_000)))).toEqual([
    '1 000 000 de membres',
    '1.000.000 de miembros',
  ]);
});

// The unit is chosen from the exact bytes before rounding, so one byte below a mebibyte reads
// 1,024 KB and not 1.0 MB. Small and empty files still show 1 KB.
test.each([
  [0, '1 KB'],
  [300, '1 KB'],
  [2 ** 20 - 1, '1,024 KB'],
  [2 ** 20 * 2, '2.0 MB'],
  [2 ** 30 - 1, '1,024.0 MB'],
  [2 ** 30 * 1.5, '1.5 GB'],
])('%s bytes are %s', (bytes, size) => {
  expect(en.fileSize(bytes)).toBe(size);
});

// Rounding comes before the split into minutes; otherwise 59.6 would read 0:60. Hours aren't split
// off: 3725 is 62 × 60 + 5.
test.each([
  [-3, '0:00'],
  [NaN, '0:00'],
  [59.6, '1:00'],
  [3725, '62:05'],
])('%s seconds last %s', (seconds, length) => {
  expect(en.duration(seconds)).toBe(length);
});

describe('US dollars', () => {
  test.each([
    [-1234.5, {}, '-$1,234.50'],
    [5, { showPositive: true }, '+$5.00'],
    [0, { showPositive: true }, '$0.00'],
    [-0.001, {}, '$0.00'],
    [0.0042, { precision: 4 }, '$0.0042'],
  ])('%s %o is %s', (amount, look, text) => {
    expect(en.formatUsd(dollars(amount), look)).toBe(text);
  });

  // The last three calls are checked by the type checker, not at run time. If one of them became
  // allowed, its directive would itself be an error.
  test('amounts in cents and millionths have to name their unit', () => {
    expect(en.formatUsd(cents(250), { unit: 'cents' })).toBe('$2.50');
    expect(en.formatUsd(micros(2_500_000), { unit: 'micros' })).toBe('$2.50');
    // @ts-expect-error cents without their unit would read as a hundred times as much
    en.formatUsd(cents(250));
    // @ts-expect-error dollars given as cents would read as a hundredth
    en.formatUsd(dollars(250), { unit: 'cents' });
    // @ts-expect-error a bare number has no unit
    en.formatUsd(250);
  });

  test('typed amounts are read, and known ones are written as typed', () => {
    const { readUsd, usdToType, toCents } = en;
    // A trailing dot is fine while someone is still typing. Text that is no number reads as 0, not
    // as NaN.
    expect(['9.5', '9.', '', '.', '1.2.3'].map(readUsd)).toEqual([9.5, 9, 0, 0, 0]);
    expect([999, 990, 500].map((amount) => usdToType(cents(amount)))).toEqual(['9.99', '9.9', '5']);
    // 1.1 × 100 is slightly above 110 in floating point, so the cents have to be rounded.
    expect([9.99, 1.1, 19.999].map((amount) => toCents(dollars(amount)))).toEqual([999, 110, 2000]);
  });

  test('an Arabic amount stays in one piece, from left to right', () => {
    expect(ar.formatUsd(dollars(-1234.5))).toBe('\u2066-1,234.50\u00a0$\u2069');
  });

  test('amounts look as a full browser’s Intl writes them', () => {
    for (const [language, { formatUsd }] of Object.entries({ en, fr, es })) {
      // The platform serves as the reference. Spanish is compared with the ordinary currency
      // symbol, the others with the narrow one.
      const platform = new Intl.NumberFormat(language, {
        style: 'currency',
        currency: 'USD',
        currencyDisplay: language === 'es' ? 'symbol' : 'narrowSymbol',
        signDisplay: 'exceptZero',
      });
      for (const amount of [0, 5, -5, 1234.5, -1234567.891]) {
        const written = platform.format(amount).replace(/\u202f/g, '\u00a0');
        expect(formatUsd(dollars(amount), { showPositive: true })).toBe(written);
      }
    }
  });
});

test('amounts, counts and dates look the same on phones with a limited Intl', () => {
  // Loads the modules anew on each call, so that anything they set up from `Intl` while loading is
  // set up from the current one.
  const write = () =>
    ['ar', 'en', 'fr', 'es']
      .map(inThe)
      .map((each) => [
        each.formatUsd(dollars(-1234.5)),
        each.formatUsd(dollars(5), { showPositive: true }),
        each.countLabel(3, 'day'),
        each.fileSize(5_000_000),
        each.dayLabel(at(2025, 12, 31)),
      ]);
  const full = write();
  const { PluralRules, NumberFormat } = Intl;
  // Stands for an `Intl` that knows neither currencies nor signs: it throws for these options, and
  // its result offers nothing but `format`. It uses the constructor saved above, as the global one
  // is replaced by then.
  const little = (
    language: string,
    { style, signDisplay, ...known }: Intl.NumberFormatOptions = {},
  ) => {
    if (style === 'currency' || signDisplay) throw new RangeError('unknown option');
    const platform = new NumberFormat(language, known);
    return { format: (n: number) => platform.format(n) };
  };
  // An arrow function can't be called with `new`; the `jest.fn` around it can.
  Object.assign(Intl, { PluralRules: undefined, NumberFormat: jest.fn(little) });
  try {
    expect(write()).toEqual(full);
  } finally {
    // Also runs after a failed comparison, or the tests below would get the limited `Intl`.
    Object.assign(Intl, { PluralRules, NumberFormat });
  }
});

test('colons and commas between texts follow the language', () => {
  // The null entry has to vanish without leaving a second comma.
  const written = [en, fr, ar].map((one) => [
    one.labelled('Ann', 'hi'),
    one.commaList(['a', null, 'b']),
  ]);
  expect(written).toEqual([
    ['Ann: hi', 'a, b'],
    ['Ann\u00a0: hi', 'a, b'],
    ['Ann: hi', 'a، b'],
  ]);
});
