/** The times that a message can be scheduled for. */
import { t, type TextKey } from '@/i18n';
import { clock, dateTime } from '@/i18n/format';
import { dateNow } from '@/platform/time';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
const DAY = 24 * HOUR;

export const DAY_CHOICES = 14;
export const MINUTE_CHOICES = [0, 15, 30, 45] as const;

/** A time of day on one of the days from today on. */
export interface ChosenTime {
  dayOffset: number;
  hour: number;
  minute: number;
}

/** A local time some days after `now`; `Date` handles daylight saving time. */
export function localTime(now: number, { dayOffset, hour, minute }: ChosenTime): number {
  const date = new Date(now);
  return new Date(
    date.getFullYear(),
    date.getMonth(),
    date.getDate() + dayOffset,
    hour,
    minute,
  ).getTime();
}

const midnight = (time: number): number => localTime(time, { dayOffset: 0, hour: 0, minute: 0 });

const daysBetween = (from: number, to: number): number =>
  Math.round((midnight(to) - midnight(from)) / DAY);

/** The initial choice: the given time, or an hour from now. */
export function firstChoice(now: number, initial = now + HOUR): ChosenTime {
  const start = new Date(initial);
  const nearest = [...MINUTE_CHOICES].sort(
    (a, b) => Math.abs(a - start.getMinutes()) - Math.abs(b - start.getMinutes()),
  );
  return {
    dayOffset: Math.max(0, daysBetween(now, initial)),
    hour: start.getHours(),
    minute: nearest[0] ?? 0,
  };
}

/** The server refuses a time that has passed when the request arrives. */
export const isAhead = (time: number, now: number): boolean => time - now > MINUTE;

export function presets(now: number): { key: TextKey; time: number }[] {
  const all: { key: TextKey; time: number }[] = [
    {
      key: 'ScheduleSheet.in1HourSchedulesheet',
      time: Math.ceil((now + HOUR) / (5 * MINUTE)) * 5 * MINUTE,
    },
    {
      key: 'ScheduleSheet.tonightAt9PmSchedulesheet',
      time: localTime(now, { dayOffset: 0, hour: 21, minute: 0 }),
    },
    {
      key: 'ScheduleSheet.tomorrowAt9AmSchedulesheet',
      time: localTime(now, { dayOffset: 1, hour: 9, minute: 0 }),
    },
  ];
  return all.filter(({ time }) => isAhead(time, now));
}

/** "Tomorrow at 9:00 AM". */
export function whenLabel(time: number): string {
  const days = daysBetween(dateNow(), time);
  let day = dateTime(time, { day: 'numeric', month: 'long' });
  if (days === 0) day = t('date.today');
  else if (days === 1) day = t('date.tomorrow');
  else if (days > 1 && days < 7) day = dateTime(time, { weekday: 'long' });
  return t('date.scheduledAt', { day, time: clock(time) });
}
