/*
 * Computes a community's statistics for the last 7, 30 or 90 days, after a check that the caller
 * belongs to its team. Figures are counted afresh from the messages in memory on each request,
 * with days and hours cut at the caller's time zone. The breakdowns go through `tally`, whose
 * order the list of top senders relies on and whose string keys the daily and hourly series look
 * up.
 */
import { demandTeam, entered } from '../access';
import { one, text } from '../checks';
import { route } from '../router';
import { memberCount, senderFor } from '../views';
import type { Chat, Message, World } from '../world';
import { courseOf } from './course';
import { departures } from './log';

const MINUTE = 60_000;
const DAY = 24 * 60 * MINUTE;
const BEST = 5;

/** Counts items by what `of` returns, most frequent first. */
function tally<Item>(items: Item[], of: (item: Item) => string): [name: string, count: number][] {
  const counts = new Map<string, number>();
  for (const item of items) counts.set(of(item), (counts.get(of(item)) ?? 0) + 1);
  // The sort is stable, so items with equal counts stay in the order in which they first appeared.
  return [...counts].sort(([, a], [, b]) => b - a);
}

/**
 * Adds up the fans of each reaction, so an account listed under two reactions counts twice.
 */
const reactionsTo = ({ reactions }: Message) =>
  Object.values(reactions).reduce((sum, fans) => sum + fans.length, 0);

/** Members who have the app open or wrote recently. */
function onlineIn(world: World, chat: Chat, me: string): number {
  // The caller counts as online without having written. Only the last 50 messages are looked at,
  // and writers who are no longer members drop out in the filter below.
  const writers = new Set([me]);
  for (const { sender, createdAt } of chat.messages.slice(-50))
    if (createdAt > world.now() - 15 * MINUTE) writers.add(sender);
  return [...chat.members.keys()].filter((id) => writers.has(id) || world.hub.isOpen(id)).length;
}

function courseFigures(world: World, chat: Chat) {
  // One pair of account and progress per watched lesson. Viewers are made unique by account, while
  // lessons and seconds add up: one person who finished three lessons gives 1 viewer and 3
  // completed lessons.
  const watched = courseOf(world, chat).lessons.flatMap((lesson) => [...lesson.watched]);
  return {
    viewers: new Set(watched.map(([account]) => account)).size,
    completed_lessons: watched.filter(([, { done }]) => done).length,
    watch_minutes: Math.round(watched.reduce((sum, [, { seconds }]) => sum + seconds, 0) / 60),
  };
}

export const insightsRoutes = [
  route(
    'GET',
    '/chats/:id/insights',
    { query: { days: one('7', '30', '90'), tz: text(1, 4, /^-?\d{1,3}$/) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      const days = Number(query.days);
      const shift = Number(query.tz) * MINUTE;
      // Shifts the time before dividing, so days change at local midnight. With `tz` 180, a
      // message from 22:30 UTC belongs to the next day.
      const dayOf = (time: number) => Math.floor((time + shift) / DAY);
      // Today is included: for 7 days and today's number 20000, the first day is 19994.
      const first = dayOf(world.now()) - days + 1;
      // Undoes the shift, because `createdAt` is compared unshifted.
      const since = first * DAY - shift;

      const written = chat.messages.filter(
        ({ createdAt, kind }) => createdAt >= since && kind !== 'system' && kind !== 'deleted',
      );
      const perDay = new Map(tally(written, ({ createdAt }) => String(dayOf(createdAt))));
      // Reading UTC hours from a shifted time gives the caller's hour, whatever zone the server
      // runs in.
      const perHour = new Map(
        tally(written, ({ createdAt }) => String(new Date(createdAt + shift).getUTCHours())),
      );
      // Leaves anonymous messages out of the ranking of senders, which would otherwise expose
      // their authors.
      const named = written.filter(({ anonymous }) => !anonymous);
      const lately = written.filter(({ createdAt }) => createdAt > world.now() - 7 * DAY);
      // `filter` makes a new array, so sorting it in place below doesn't reorder `written`.
      const loved = written.filter((message) => reactionsTo(message) > 0 && !message.hidden);

      return {
        members: {
          total: memberCount(chat),
          joins: [...chat.members.values()].filter(({ joinedAt }) => joinedAt >= since).length,
          leaves: departures(world, chat, since),
          active_week: tally(lately, ({ sender }) => sender).length,
          pending_requests: chat.joinRequests.size,
        },
        messages: {
          total: written.length,
          per_day: Math.round(written.length / days),
          kinds: Object.fromEntries(tally(written, ({ kind }) => kind)),
          bot_replies: written.filter(({ sender }) => sender === chat.bot).length,
        },
        online_now: onlineIn(world, chat, me),
        series: Array.from({ length: days }, (_, i) => ({
          date: new Date((first + i) * DAY).toISOString().slice(0, 10),
          messages: perDay.get(String(first + i)) ?? 0,
        })),
        hours: Array.from({ length: 24 }, (_, hour) => perHour.get(String(hour)) ?? 0),
        top_senders: tally(named, ({ sender }) => sender)
          .slice(0, BEST)
          .map(([id, messages]) => ({
            id,
            name: senderFor(world, chat, id, false, me).name,
            messages,
          })),
        top_messages: loved
          .sort((a, b) => reactionsTo(b) - reactionsTo(a))
          .slice(0, BEST)
          .map((message) => ({
            seq: message.seq,
            text: message.text,
            kind: message.kind,
            sender: senderFor(world, chat, message.sender, message.anonymous, me).name,
            reactions: reactionsTo(message),
          })),
        ...(chat.course && { course: courseFigures(world, chat) }),
      };
    },
  ),
];
