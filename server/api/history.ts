/*
 * Serves one page of a chat's messages together with its pins and, on request, what has changed
 * since the client last asked. The handler builds the timeline that this member may see, narrows
 * it by sender, and only then cuts the page, so the limit and both `has_` flags count visible
 * rows. Changes are found either through a cursor into the chat's change list or, with the feed
 * option off, through a time. Both ways check visibility again before a message becomes a view.
 */
import type { HistoryPageRecord } from '../../src/lib/records';
import { entered, sees } from '../access';
import { digits, maybe, text } from '../checks';
import { pinsFor } from '../posting';
import { admit } from '../protection';
import { mistake, route } from '../router';
import { messageFor, type MessageView } from '../views';
import {
  type Chat,
  findMessage,
  isPrivateSeq,
  type Member,
  type Message,
  type World,
} from '../world';

/** The messages that a member sees, oldest first, with private ones in order of time. */
function timeline(chat: Chat, member: Member): Message[] {
  // `cleared` is the number of leading open messages to leave out for this member. Private
  // messages aren't cut by it.
  const open = chat.messages.slice(member.cleared);
  const own = chat.privateMessages.filter((message) => sees(chat, member, message));
  if (own.length === 0) return open;
  const all: Message[] = [];
  let next = 0;
  // Merges two lists that must each be in time order. On equal times the open message goes first:
  // open 5 and 7 with private 5 and 9 give open 5, private 5, open 7, private 9.
  for (const message of open) {
    while (next < own.length && own[next]!.createdAt < message.createdAt) all.push(own[next++]!);
    all.push(message);
  }
  return [...all, ...own.slice(next)];
}

/** The index of a message in the timeline; if it is missing, that of the next one. */
function placeOf(rows: Message[], seq: number): number {
  const exact = rows.findIndex((message) => message.seq === seq);
  // Private numbers can't be compared with open ones, so a missing private message counts as the
  // end of the rows.
  if (exact >= 0 || isPrivateSeq(seq)) return exact >= 0 ? exact : rows.length;
  const next = rows.findIndex((message) => !isPrivateSeq(message.seq) && message.seq > seq);
  return next >= 0 ? next : rows.length;
}

/**
 * Returns a half-open range. `to` may lie past the last row, which the caller's `slice` tolerates
 * and which makes `has_newer` false.
 */
function slice(
  rows: Message[],
  limit: number,
  at: { around?: number; before?: number; after?: number },
): [from: number, to: number] {
  if (at.around !== undefined) {
    // Keeps the page full near the end: with 100 rows, limit 20 and the message at 95, the start
    // is min(85, 80) = 80. With fewer rows than the limit it turns negative and is raised to 0.
    const from = Math.min(placeOf(rows, at.around) - Math.floor(limit / 2), rows.length - limit);
    return [Math.max(0, from), Math.max(0, from) + limit];
  }
  if (at.before !== undefined) {
    const to = placeOf(rows, at.before);
    return [Math.max(0, to - limit), to];
  }
  if (at.after !== undefined) {
    const place = placeOf(rows, at.after);
    // Steps past the message only on an exact match. If it is missing, `placeOf` already gives the
    // next one, which must not be skipped.
    const from = rows[place]?.seq === at.after ? place + 1 : place;
    return [from, from + limit];
  }
  return [Math.max(0, rows.length - limit), rows.length];
}

/** A cursor is the number of changes since the chat began. */
const cursorAt = (count: number) => `c${count.toString(36)}`;

/**
 * Cursors count from the chat's beginning, so `dropped` is subtracted to index the list. With 100
 * dropped, 30 held and a page of 15, `c32` (110) reads entries 10 to 24 and returns `c3h` (125)
 * with more to come.
 */
function feedSince(
  world: World,
  chat: Chat,
  member: Member,
  cursor: string,
): Pick<
  HistoryPageRecord<MessageView>,
  'changed' | 'change_cursor' | 'change_reset' | 'change_has_more'
> {
  const end = chat.dropped + chat.changes.length;
  if (cursor === '') return { change_cursor: cursorAt(end) };
  const from = /^c[0-9a-z]+$/.test(cursor) ? parseInt(cursor.slice(1), 36) : -1;
  // A malformed cursor became -1 and ends here too, like one whose changes are no longer held.
  if (from < chat.dropped || from > end) return { change_reset: true };
  const to = Math.min(end, from + world.options.feedPage);
  // A message that changed several times within the page is sent once, in its current state.
  const seqs = new Set(chat.changes.slice(from - chat.dropped, to - chat.dropped));
  return {
    changed: seen(world, chat, member, [...seqs]),
    change_cursor: cursorAt(to),
    change_has_more: to < end,
  };
}

const seen = (world: World, chat: Chat, member: Member, seqs: number[]): MessageView[] =>
  seqs
    .map((seq) => findMessage(chat, seq))
    .filter((message) => message !== undefined && sees(chat, member, message))
    .map((message) => messageFor(world, chat, message!, member.account));

function changedSince(world: World, chat: Chat, member: Member, since: number, minSeq: number) {
  // Without a known `min_seq` message the bound is 0, so age excludes nothing.
  const first = findMessage(chat, minSeq)?.createdAt ?? 0;
  return [...chat.messages, ...chat.privateMessages]
    .filter(
      (message) =>
        message.rev > 1 &&
        message.changedAt >= since &&
        message.createdAt >= first &&
        sees(chat, member, message),
    )
    .map((message) => messageFor(world, chat, message, member.account));
}

export const historyRoutes = [
  route(
    'GET',
    '/chats/:id/messages',
    {
      query: {
        limit: digits(1, 100),
        sender: maybe(text(1, 1000)),
        around: maybe(digits(1)),
        before: maybe(digits(1)),
        after: maybe(digits(1)),
        change_cursor: maybe(text(0, 100)),
        changed_since: maybe(digits(1)),
        min_seq: maybe(digits(1)),
      },
    },
    (call): HistoryPageRecord<MessageView> => {
      const { world, me, at, query } = call;
      const { chat, member } = entered(world, at.id, me);
      admit(call, chat, member);
      const { limit, around, before, after } = query;
      if ([around, before, after].filter((place) => place !== undefined).length > 1)
        mistake('query: only one of around, before, after');
      let rows = timeline(chat, member);
      if (query.sender !== undefined) {
        const senders = query.sender.split(',');
        if (senders.length > 20) mistake('query: at most 20 senders');
        // Anonymous messages never match, since filtering by account would otherwise reveal who
        // wrote them.
        rows = rows.filter((message) => !message.anonymous && senders.includes(message.sender));
      }
      const [from, to] = slice(rows, limit, { around, before, after });
      // Spreading `false` adds no keys, so the change fields are absent unless asked for. With the
      // feed on, `changed_since` is ignored.
      return {
        messages: rows
          .slice(from, to)
          .map((message) => messageFor(world, chat, message, member.account)),
        has_older: from > 0,
        has_newer: to < rows.length,
        pins: pinsFor(chat, member.account),
        has_private: chat.privateMessages.some((message) => sees(chat, member, message)),
        ...(world.options.feed
          ? query.change_cursor !== undefined && feedSince(world, chat, member, query.change_cursor)
          : query.changed_since !== undefined && {
              changed: changedSince(world, chat, member, query.changed_since, query.min_seq ?? 0),
            }),
      };
    },
  ),
];
