/** The settings for who may mention the user, and when mentions cause notifications. */
import type { MentionPrefsRecord } from '@/lib/records';

export type QuietPeriod = MentionPrefsRecord['quiet'][number];

export interface MentionForm {
  mode: MentionPrefsRecord['mode'];
  /** Usernames as typed, separated by spaces or commas. */
  allow: string;
  blocked: string;
  quiet: QuietPeriod[];
}

export const NEW_PERIOD: QuietPeriod = { days: [0, 1, 2, 3, 4, 5, 6], from: '22:00', to: '07:00' };

const typed = (people: readonly { username: string }[]): string =>
  people.map(({ username }) => `@${username}`).join(' ');

export const formOf = ({ mode, allow, blocked, quiet }: MentionPrefsRecord): MentionForm => ({
  mode,
  allow: typed(allow),
  blocked: typed(blocked),
  quiet,
});

export const usernamesIn = (text: string): string[] =>
  text
    .split(/[\s,\u060c]+/)
    .map((name) => name.replace(/^@/, ''))
    .filter(Boolean);

const CLOCK = /^([01]\d|2[0-3]):[0-5]\d$/;

export const isPeriod = ({ days, from, to }: QuietPeriod): boolean =>
  days.length > 0 && CLOCK.test(from) && CLOCK.test(to);

export const withDay = (days: readonly number[], day: number): number[] =>
  days.includes(day) ? days.filter((one) => one !== day) : [...days, day];

/** The request's body. The server applies quiet hours in the device's current time zone. */
export const inputOf = ({ mode, allow, blocked, quiet }: MentionForm, now: Date) => ({
  mode,
  allow: usernamesIn(allow),
  blocked: usernamesIn(blocked),
  quiet,
  tz: -now.getTimezoneOffset() || 0,
});
