/*
 * Holds the allowed waiting times for slow mode and auto-delete, in seconds, and turns such
 * numbers into translated texts. Slow mode has a short text for tight places and a full name,
 * which falls back to the short one for unlisted values.
 */
import { t, type TextKey } from '@/i18n';

const DAY = 86_400;

/** The seconds between two messages of a member, with their full names. */
const SLOW_MODES: readonly (readonly [seconds: number, name: TextKey])[] = [
  [0, 'chat.permissions.off'],
  [5, 'chat.permissions.5SecondsId'],
  [10, 'chat.permissions.10SecondsId'],
  [30, 'chat.permissions.30SecondsId'],
  [60, 'chat.permissions.1MinuteId'],
  [300, 'chat.permissions.5MinutesId'],
  [600, 'chat.permissions.10MinutesId'],
  [900, 'chat.permissions.15MinutesId'],
  [1800, 'chat.permissions.30MinutesId'],
  [3600, 'chat.info.1HourId'],
  [DAY, 'chat.info.1DayId'],
];

/**
 * Follows the table's order, which must stay ascending because the slow mode line fills from left
 * to right.
 */
export const slowSteps = SLOW_MODES.map(([seconds]) => seconds);

/**
 * Made for the listed steps: 30 stays in seconds and 300 becomes 5 minutes. Above 3600 the answer
 * is one day, whatever the number.
 */
export function slowLabel(seconds: number): string {
  if (seconds === 0) return t('chat.permissions.off');
  if (seconds < 60) return t('chat.permissions.sId', { s: seconds });
  if (seconds < 3600) return t('chat.permissions.minId', { arg1: seconds / 60 });
  return t(seconds === 3600 ? 'chat.info.1HourId' : 'chat.info.1DayId');
}

/**
 * Zero is in the table too, so it gets its name there.
 */
export function slowLong(seconds: number): string {
  const name = SLOW_MODES.find(([step]) => step === seconds)?.[1];
  return name ? t(name) : slowLabel(seconds);
}

/** The seconds after which messages are deleted. */
export const autoDeleteSteps = [0, DAY, 7 * DAY, 30 * DAY] as const;

/**
 * Rounds up to the next named span: three days read as one week, and more than a week reads as one
 * month.
 */
export function autoLabel(seconds: number): string {
  if (seconds === 0) return t('chat.permissions.off');
  if (seconds <= DAY) return t('chat.info.1DayId');
  return t(seconds <= 7 * DAY ? 'chat.info.1WeekId' : 'chat.info.1MonthId');
}
