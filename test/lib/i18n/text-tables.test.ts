/*
 * Compares the four text tables with each other and with the code that uses them. English is the
 * reference: its keys drive the checks, and `breaking` collects the keys that fail a rule, so an
 * empty list means success. Two further tests look at French spacing and search the source for
 * texts that nothing uses.
 */
import fs from 'node:fs';
import { ar } from '@/i18n/texts/ar';
import { en } from '@/i18n/texts/en';
import { es } from '@/i18n/texts/es';
import { fr } from '@/i18n/texts/fr';

const tables: Record<string, Record<string, string>> = { ar, en, es, fr };
const keys = Object.keys(en) as (keyof typeof en)[];

/**
 * The set and the sorting make repeated or reordered placeholders equal. A text without any gives
 * `null`, which makes an empty set.
 */
const placeholders = (text: string) => [...new Set(text.match(/\{[^}]*\}/g))].sort();

describe.each(Object.keys(tables))('the texts in %s', (language) => {
  const table = tables[language]!;
  /** Returns the keys whose text breaks a rule, so that a failure names them. */
  const breaking = (rule: (text: string, english: string) => boolean) =>
    keys.filter((key) => !rule(table[key] ?? '', en[key]));

  test('are complete', () => {
    // Comparing the key lists also finds keys that English lacks, which `breaking` can't see
    // because it goes through the English keys.
    expect(Object.keys(table).sort()).toEqual([...keys].sort());
    expect(breaking((text) => text.trim() !== '')).toEqual([]);
  });

  test('have the same placeholders', () => {
    expect(
      breaking((text, english) => String(placeholders(text)) === String(placeholders(english))),
    ).toEqual([]);
    // The comparison above would accept a malformed name if all languages shared it. This rule
    // rejects `{}` or `{ name}`.
    expect(
      breaking((text) =>
        placeholders(text).every((name) => /^\{[A-Za-z][A-Za-z0-9_]*\}$/.test(name)),
      ),
    ).toEqual([]);
  });

  test('have the same leading space and number of lines', () => {
    expect(breaking((text, english) => text.startsWith(' ') === english.startsWith(' '))).toEqual(
      [],
    );
    expect(
      breaking((text, english) => text.split('\n').length === english.split('\n').length),
    ).toEqual([]);
  });

  test('use Latin digits', () => {
    expect(breaking((text) => !/[\u0660-\u0669\u06f0-\u06f9]/.test(text))).toEqual([]);
  });

  test('name every language in its own words', () => {
    expect(['ar', 'en', 'fr', 'es'].map((one) => table[`language.${one}`])).toEqual([
      'العربية',
      'English',
      'Français',
      'Español',
    ]);
  });
});

test('French punctuation has non-breaking spaces', () => {
  const wrong = Object.entries(fr).filter(([, text]) => {
    // Addresses and times such as 10:30 have colons that take no space, so they are cut out first.
    const prose = text.replace(/\S+:\/\/\S+|\d:\S/g, '');
    // Each alternative finds a mark with something other than U+00A0 next to it. An ordinary space
    // counts as wrong too.
    return /[^\u00a0]:( |$)|[^\u00a0]%|«[^\u00a0]|[^\u00a0]»|[^\u00a0]\?( |$|\u00a0)/.test(prose);
  });
  expect(wrong).toEqual([]);
});

test('every text is used', () => {
  const code = fs
    .readdirSync('src', { recursive: true, encoding: 'utf8' })
    .filter((file) => /\.[jt]sx?$/.test(file) && !file.startsWith('i18n/texts/'))
    .map((file) => fs.readFileSync(`src/${file}`, 'utf8'))
    .join('\n');
  // Dots belong to a word here, so a quoted `chat.askId` is found as one whole key.
  const named = new Set(code.match(/[\w.]+/g));
  // Some keys are built: `count.${base}One`, or from the codes of the server's errors.
  const composed = [...code.matchAll(/`([\w.]+\.\w*)\$\{[^}]*\}(\w*)`/g)];
  const isComposed = (key: string) =>
    composed.some(([, start = '', end = '']) => key.startsWith(start) && key.endsWith(end));
  expect(keys.filter((key) => !named.has(key) && !isComposed(key))).toEqual([]);
});
