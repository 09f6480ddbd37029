/** Translates between a chat's mute settings and the choices of the mute sheet. */
import { t } from '@/i18n';
import { dateTime, sameDay } from '@/i18n/format';
import { localDateInput, parseLocalDate } from '@/i18n/local-date-input';
import { type ChatPrefPatch, MUTE_MAX_DURATION } from '@/lib/mute';
import type { ChatRecord, MuteKind } from '@/lib/records';
import { dateNow } from '@/platform/time';

export const MOST_PEOPLE = 50;
const HOUR = 3_600_000;

export type MuteMode = 'all' | 'custom' | 'people';
/** Milliseconds, or until a date, or without an end. */
export type MuteDuration = number | 'date' | 'forever';

export interface MuteChoice {
  mode: MuteMode;
  duration: MuteDuration;
  /** As typed. */
  date: string;
  time: string;
  /** The kinds of notification that a custom mute lets through. */
  keep: readonly MuteKind[];
  /** The only people whose messages cause notifications. */
  people: readonly string[];
}

export const durations = (): [duration: MuteDuration, label: string][] => [
  [HOUR, t('chat.info.1HourId')],
  [8 * HOUR, t('mute.eightHours')],
  [24 * HOUR, t('chat.info.1DayId')],
  [168 * HOUR, t('chat.info.1WeekId')],
  ['date', t('mute.chooseDate')],
  ['forever', t('mute.forever')],
];

/** Whether there are members to choose from. */
export const peopleAvailable = (chat: ChatRecord | undefined): chat is ChatRecord =>
  !!chat && (chat.kind === 'group' || chat.kind === 'community') && !chat.parent;

/** The first choices: the chat's current settings. For several chats, the defaults. */
export function presentChoice(chat: ChatRecord | undefined, now: number): MuteChoice {
  const mute = chat?.muted ? chat.mute : null;
  const until = mute?.until ?? null;
  return {
    mode:
      peopleAvailable(chat) && chat.notify_only
        ? 'people'
        : mute?.mode === 'custom'
          ? 'custom'
          : 'all',
    duration: chat?.muted ? (until === null ? 'forever' : 'date') : HOUR,
    ...localDateInput(until ?? now + HOUR),
    keep: mute?.keep ?? [],
    people: chat?.notify_only ?? [],
  };
}

/** The settings to send. Null if the typed date can't be the end. */
export function choicePatch(choice: MuteChoice, now: number): ChatPrefPatch | null {
  const { mode, duration, keep, people } = choice;
  if (mode === 'people') return { notify_only: people.length > 0 ? [...people] : null };
  const end =
    duration === 'forever'
      ? null
      : duration === 'date'
        ? (parseLocalDate(choice.date, choice.time) ?? NaN)
        : now + duration;
  if (end !== null && !(end > now && end <= now + MUTE_MAX_DURATION)) return null;
  return {
    muted: true,
    mute_mode: mode,
    mute_until: end,
    ...(mode === 'custom' && { mute_keep: [...keep] }),
  };
}

/** The chat's mute status as a text; null if it isn't muted. */
export function muteStatus(
  { muted, mute, notify_only: only }: Pick<ChatRecord, 'muted' | 'mute' | 'notify_only'>,
  now = dateNow(),
): string | null {
  if (only) return t('chat.info.onlyFromSelectedPeopleId');
  if (!muted) return null;
  const until = mute?.until;
  if (!until) return t('mute.mutedForever');
  const date = dateTime(until, {
    hour: 'numeric',
    minute: '2-digit',
    ...(!sameDay(until, now) && { month: 'short', day: 'numeric' }),
    ...(new Date(until).getFullYear() !== new Date(now).getFullYear() && { year: 'numeric' }),
  });
  return t('mute.mutedUntil', { date });
}
