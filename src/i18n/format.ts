/** Dates, counts and sizes as the interface language writes them. Times are epoch milliseconds. */
import { dateNow } from '@/platform/time';
import { formatNumber, isRTL, lang, locale, plural, t, type TextKey } from './index';
import { hasArabicLetters, isolateLtr, isolateRtl, textDirection, toLatinDigits } from './text';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const KB = 1024;
const MB = 1024 * KB;
const GB = 1024 * MB;

const formatters = new Map<string, Intl.DateTimeFormat>();

type Time = number | null | undefined;

/** `Date` supports at most this many ms before and after 1970. */
const LAST_TIME = 8.64e15;
/** 0 means that the server gave no time. */
const isInCalendar = (time: Time): time is number => !!time && Math.abs(time) <= LAST_TIME;

/** Formatters disagree about the leading zero of French hours, so it is removed. */
const ZERO_BEFORE_HOUR = /(?<![\d:])0(?=\d:\d)/;

/** Empty for an unknown time, and for one out of range, which a faulty server may send. */
export function dateTime(time: Time, options: Intl.DateTimeFormatOptions): string {
  if (!isInCalendar(time)) return '';
  // Formatters are slow to create on phones, and each keeps the time zone of its creation.
  const key = new Date().getTimezoneOffset() + JSON.stringify(options);
  let formatter = formatters.get(key);
  if (!formatter) {
    formatter = new Intl.DateTimeFormat(locale, options);
    formatters.set(key, formatter);
  }
  const text = formatter.format(time).replace(ZERO_BEFORE_HOUR, '');
  if (!isRTL) return text;
  // Platforms put different characters between a time and its Arabic AM or PM letter.
  return toLatinDigits(text).replace(
    /(\d)[ \u00a0\u202f\u200e\u200f\u061c]*([\u0635\u0645])(?![\p{L}\p{M}])/gu,
    '$1\u00a0$2',
  );
}

function writeClock(date: Date): string {
  if (!isRTL) return dateTime(date.getTime(), { hour: 'numeric', minute: '2-digit' });
  const hour = date.getHours();
  const minutes = String(date.getMinutes()).padStart(2, '0');
  return `${hour % 12 || 12}:${minutes}\u00a0${t(hour < 12 ? 'date.am' : 'date.pm')}`;
}

/** A cache by minute of the day. */
const clocks = new Map<number, string>();

export function clock(time: Time): string {
  if (!isInCalendar(time)) return '';
  const date = new Date(time);
  const minute = date.getHours() * 60 + date.getMinutes();
  let text = clocks.get(minute);
  if (text === undefined) {
    text = writeClock(date);
    clocks.set(minute, text);
  }
  return text;
}

/** The local calendar day, as a number that grows by one each day, summer time or not. */
export function dayNumber(time: number): number {
  const date = new Date(time);
  return Date.UTC(date.getFullYear(), date.getMonth(), date.getDate()) / DAY;
}

const daysAgo = (time: number): number => dayNumber(dateNow()) - dayNumber(time);

export const sameDay = (a: number, b: number): boolean => dayNumber(a) === dayNumber(b);

/** The time beside a chat in a list. */
export function listTime(time?: Time): string {
  if (!time) return '';
  const days = daysAgo(time);
  if (days === 0) return clock(time);
  if (days === 1) return t('date.yesterday');
  if (days > 1 && days < 6) return dateTime(time, { weekday: 'long' });
  return dateTime(time, { day: 'numeric', month: 'numeric' });
}

/** The line between two days of a timeline. */
export function dayLabel(time: Time): string {
  if (!isInCalendar(time)) return '';
  const days = daysAgo(time);
  if (days === 0) return t('date.today');
  if (days === 1) return t('date.yesterday');
  const thisYear = new Date(time).getFullYear() === new Date().getFullYear();
  return dateTime(time, {
    weekday: 'long',
    day: 'numeric',
    month: 'long',
    ...(thisYear ? {} : { year: 'numeric' }),
  });
}

/** The nouns that have texts for each plural form. */
export type CountBase = TextKey extends infer Key
  ? Key extends `count.${infer Base}Zero`
    ? Base
    : never
  : never;

export const countLabel = (n: number, base: CountBase): string =>
  plural(n, {
    zero: `count.${base}Zero`,
    one: `count.${base}One`,
    two: `count.${base}Two`,
    few: `count.${base}Few`,
    many: `count.${base}Many`,
    other: `count.${base}Other`,
  });

export const members = (n: number): string => countLabel(n, 'members');
export const groups = (n: number): string => countLabel(n, 'group');
export const subscribers = (n: number): string => countLabel(n, 'subscribers');
/** Channels have subscribers, other chats members. Empty for an unknown number. */
export function people(n: number | undefined, format?: string): string {
  if (n === undefined) return '';
  return format === 'channel' ? subscribers(n) : members(n);
}

/** "Ann: hello", with the language's colon. An empty text gives only the prefix. */
export const labelled = (label: string, text: string | number): string =>
  `${label}${lang === 'fr' ? '\u00a0: ' : ': '}${typeof text === 'number' ? formatNumber(text) : text}`;

/** "Ann, Ben", with the language's comma and without missing parts. */
export const commaList = (parts: readonly (string | false | null | undefined)[]): string =>
  parts.filter(Boolean).join(lang === 'ar' ? '\u060c ' : ', ');

const runsAgainst = (text: string): boolean =>
  isRTL ? /\p{Script=Latin}/u.test(text) : hasArabicLetters(text);

/**
 * Prepares a name for an interface text. A name in another script is isolated: otherwise it could
 * switch places with the words around it.
 */
export const inOnePiece = (name: string): string => {
  if (!runsAgainst(name)) return name;
  return textDirection(name) === 'rtl' ? isolateRtl(name) : isolateLtr(name);
};

/** "Ann · Pixel 8 · Riyadh", without missing facts. */
export const joinFacts = (facts: readonly (string | false | null | undefined)[]): string =>
  facts
    .filter(Boolean)
    .map((fact) => inOnePiece(fact as string))
    .join(' · ');

export interface NumberLook {
  /** Writes a plus sign before gains. */
  showPositive?: boolean;
  /** Digits after the decimal point; by default as many as needed, up to three. */
  precision?: number;
}

/**
 * Returns a number's sign and digits separately. A number that rounds to 0 has no sign. Not every
 * phone's formatter supports `signDisplay`.
 */
export function signAndDigits(
  n: number,
  { showPositive = false, precision }: NumberLook = {},
): [sign: string, digits: string] {
  const digits = formatNumber(
    Math.abs(n),
    precision === undefined
      ? undefined
      : { minimumFractionDigits: precision, maximumFractionDigits: precision },
  );
  const isZero = !/[1-9]/.test(digits);
  return [isZero ? '' : n < 0 ? '-' : showPositive ? '+' : '', digits];
}

/** Keeps the signs of a left-to-right text in place in Arabic, where they would switch sides. */
const inOrder = (text: string): string => (isRTL ? isolateLtr(text) : text);

/** "80%" for 80. */
export const percentage = (percent: number, look?: NumberLook): string =>
  inOrder(
    `${signAndDigits(percent, look).join('')}${lang === 'fr' || lang === 'es' ? '\u00a0' : ''}%`,
  );

/** "1:1.5": the possible gain for each 1 at risk. */
export const ratioToOne = (won: number): string => inOrder(`1:${formatNumber(won)}`);

export function fileSize(bytes: number): string {
  const oneDecimal = (n: number) =>
    formatNumber(n, { minimumFractionDigits: 1, maximumFractionDigits: 1 });
  if (bytes >= GB) return t('file.gb', { size: oneDecimal(bytes / GB) });
  if (bytes >= MB) return t('file.mb', { size: oneDecimal(bytes / MB) });
  return t('file.kb', { size: formatNumber(Math.max(1, Math.round(bytes / KB))) });
}

/** Minutes and seconds; "0:00" for an unknown length. */
export function duration(seconds: number): string {
  const whole = Math.max(0, Math.round(seconds) || 0);
  return `${Math.floor(whole / 60)}:${String(whole % 60).padStart(2, '0')}`;
}
