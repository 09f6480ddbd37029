/*
 * Turns an insights record into the numbers and texts that the cards, charts and rankings show.
 * These are plain functions without state, so they can be called in any order, but their texts
 * come from `t` and the formatters and so depend on the language. Kinds of messages go through one
 * table, with a different fallback for each use: the chart shows an unknown kind's raw name, a
 * message's title a general word.
 */
import { formatNumber, t, type TextKey } from '@/i18n';
import { countLabel, dateTime } from '@/i18n/format';
import type { InsightsRecord } from '@/lib/records';
import type { IconName } from '../../kit';

/**
 * The choices, in the order in which they are offered. `Period` is derived from them.
 */
export const PERIODS = [7, 30, 90] as const;
export type Period = (typeof PERIODS)[number];

/**
 * Whatever is neither 7 nor 30 is called the last three months, so a new period needs a case of
 * its own here.
 */
export const periodLabel = (days: Period): string =>
  t(
    days === 7
      ? 'chat.insights.lastWeekId'
      : days === 30
        ? 'chat.insights.lastMonthId'
        : 'chat.insights.last3MonthsId',
  );

export interface Figure {
  icon: IconName;
  title: TextKey;
  value: number;
  line?: string;
}

/** The figures at the top. Rare ones are left out if they are 0. */
export function figuresOf({ members, messages, online_now }: InsightsRecord): Figure[] {
  // The server may leave out `pending_requests`; it then counts as 0 and gets no card.
  const { joins, leaves, active_week, pending_requests = 0 } = members;
  // 12 joined and 5 left give "+7", and no change gives "+0". For a loss the sign is left empty,
  // since the negative number brings its own minus.
  const growth = joins - leaves;
  const figures: Figure[] = [
    {
      icon: 'users',
      title: 'chat.insights.membersId',
      value: members.total,
      line: t('chat.insights.overThisPeriodId', {
        arg1: growth >= 0 ? '+' : '',
        growth: formatNumber(growth),
      }),
    },
    {
      icon: 'plus',
      title: 'chat.insights.joinedId',
      value: joins,
      line: t('chat.insights.leftId', { leaves: formatNumber(leaves) }),
    },
    {
      icon: 'chats',
      title: 'chat.insights.messagesId',
      value: messages.total,
      line: t('chat.insights.perDayId', { per_day: formatNumber(messages.per_day) }),
    },
    {
      icon: 'bell',
      title: 'admin.onlineNowStats',
      value: online_now,
      line:
        typeof active_week === 'number'
          ? t('chat.insights.activeThisWeekId', { active_week: formatNumber(active_week) })
          : undefined,
    },
  ];
  if (pending_requests) {
    figures.push({
      icon: 'form',
      title: 'chat.insights.pendingRequestsId',
      value: pending_requests,
      line: t('chat.insights.tapCommunityInformationId'),
    });
  }
  // Skipped if it is 0 or missing. This figure has no line below the number.
  if (messages.bot_replies) {
    const title = 'chat.insights.supportBotRepliesId';
    figures.push({ icon: 'chats', title, value: messages.bot_replies });
  }
  return figures;
}

/**
 * The names for the kinds of messages. One that isn't listed still appears among the content
 * types, under the name the server uses.
 */
const KINDS = new Map<string, TextKey>([
  ['text', 'chat.insights.text'],
  ['image', 'chat.insights.photosId'],
  ['video', 'admin.chat.videoId'],
  ['voice', 'chat.files.audioId'],
  ['file', 'chat.files.filesId'],
  ['poll', 'admin.chat.pollId'],
  ['signal', 'chat.insights.signalsId'],
  ['gif', 'admin.chat.gifId'],
  ['sticker', 'chat.insights.stickersId'],
  ['lesson', 'chat.insights.lessonsId'],
]);

/**
 * Undefined for an unknown kind, so that each caller can choose its own fallback.
 */
const nameOfKind = (kind: string): string | undefined => {
  const key = KINDS.get(kind);
  return key && t(key);
};

/** The kinds of messages, most frequent first, each with its share of all messages. */
export const contentTypes = ({ kinds, total }: InsightsRecord['messages']) =>
  Object.entries(kinds)
    .filter(([, count]) => Number.isFinite(count))
    .sort(([, a], [, b]) => b - a)
    .map(([kind, count]) => ({
      kind,
      label: nameOfKind(kind) ?? kind,
      count,
      share: count / Math.max(1, total),
    }));

/**
 * A message without text, such as a photo, is called by its kind.
 */
export const messageTitle = ({ text, kind }: InsightsRecord['top_messages'][number]): string =>
  text || (nameOfKind(kind) ?? t('chat.audit.message'));

/** The busiest hour, the first one of several. Null without messages. */
export function peakHour(hours: readonly number[]): number | null {
  // The 0 gives an empty list a maximum of 0, and so null. For [0, 4, 9, 9] the most is 9 and the
  // result 2, as `indexOf` finds the first.
  const most = Math.max(0, ...hours);
  return most > 0 ? hours.indexOf(most) : null;
}

/** Written like the axis below. Platforms put a 0 before a French hour. */
export const hourLabel = (hour: number): string =>
  dateTime(new Date(2000, 0, 1, hour).getTime(), { hour: 'numeric' }).replace(/^0(?=\d)/, '');

/** Formats a date such as "2026-03-09". */
export function dayName(date: string, month: 'long' | 'short' = 'long'): string {
  // With a time but no zone, the text is read as local time. A bare date would be midnight UTC,
  // which is still the day before in zones west of it. A date that can't be read is returned
  // unchanged.
  const noon = Date.parse(`${date}T12:00`);
  return Number.isNaN(noon) ? date : dateTime(noon, { day: 'numeric', month });
}

/**
 * With 0 minutes the last part says that less than a minute was watched, instead of giving a
 * count.
 */
export function courseLine(course: NonNullable<InsightsRecord['course']>): string {
  const { viewers, completed_lessons, watch_minutes } = course;
  return t('chat.insights.viewersCompletedId', {
    arg1: countLabel(viewers, 'student'),
    arg2: countLabel(completed_lessons, 'lesson'),
    arg3: watch_minutes
      ? t('chat.insights.watchTime', { duration: countLabel(watch_minutes, 'minute') })
      : t('chat.insights.lessThanAMinuteWatchedId'),
  });
}
