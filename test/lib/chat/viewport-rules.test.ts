/*
 * Checks the rules that steer a scrolling chat timeline: where it opens, which way and how far it
 * jumps, what the visible rows mark as read, and when a newly loaded layer replaces the shown one.
 * Most rules take rows built by `row` or plain values and are judged by what they return. Jump
 * returns and scroll gestures instead keep state between calls, so the order of calls matters in
 * their tests. The timeline state is handed from one update to the next by the test itself.
 */
import {
  showTimeline,
  startingRow,
  type TimelineModel,
  updateTimeline,
} from '@/ui/chat/timeline-model';
import type { MessageRow, TimelineRow } from '@/ui/chat/timeline-rows';
import { readSeq, routeJump } from '@/ui/chat/use-requested-message';
import {
  floatingDateRow,
  hiddenEnd,
  isNear,
  isUnreadMention,
  jumpDirection,
  jumpReturns,
  NOTHING_VISIBLE,
  scrollGesture,
  summarize,
} from '@/ui/chat/viewport-rules';
import { aMessage } from '../../records';

/**
 * `m` changes the message and `more` the row around it. The key comes from the first argument, so
 * `row(0, { seq: null })` has the key `seq:0` although its message has no number.
 */
const row = (seq: number, m = {}, more: Partial<MessageRow> = {}): MessageRow => ({
  type: 'msg',
  key: `seq:${seq}`,
  day: 1,
  showName: true,
  showAvatar: true,
  mentionsMe: false,
  own: false,
  m: aMessage({ seq, ...m }),
  ...more,
});
const day: TimelineRow = { type: 'day', key: 'day', ts: 0 };
const unread: TimelineRow = { type: 'unread', key: 'unread' };

test('the way back from jumps remembers the last twelve places', () => {
  const returns = jumpReturns();
  // Neither a jump without a known origin nor one that ends where it began leaves a way back.
  returns.push(null, 5);
  returns.push(5, 5);
  expect(returns.size).toBe(0);
  for (let seq = 1; seq <= 13; seq += 1) returns.push(seq, 100);
  // 13 already lies on top, so pushing it again adds nothing. Of the thirteen places pushed
  // before, 1 was dropped to keep twelve, so the pops run from 13 down to 2 and then give
  // undefined.
  returns.push(13, 200);
  const way = Array.from({ length: 13 }, () => returns.pop());
  expect(way).toEqual([13, 12, 11, 10, 9, 8, 7, 6, 5, 4, 3, 2, undefined]);
  for (const origin of [3, 2 ** 52, 5, 'end'] as const) returns.push(origin, 100);
  // Only 5 comes back: 3 lies within the cleared part, and neither 2 ** 52 nor 'end' survives the
  // clearing.
  returns.forget(4); // the history was cleared up to message 4
  expect([returns.pop(), returns.pop()]).toEqual([5, undefined]);
});

test('momentum right after a drag belongs to it, later momentum doesn’t', () => {
  const gesture = scrollGesture();
  // Both flings use the same gesture, so the second also proves that `begin` and `end` start
  // afresh. A pause of 349 still joins the drag, one of 350 does not.
  const flingAfter = (pause: number) => {
    gesture.begin();
    gesture.end(1_000);
    gesture.momentum(1_000 + pause);
    return gesture.active;
  };
  expect([flingAfter(349), flingAfter(350)]).toEqual([true, false]);
  // Momentum that came too late ends the matter: a further event at 1_400 can't make the gesture
  // active again.
  gesture.momentum(1_400);
  expect(gesture.active).toBe(false);
});

// A known origin is compared with the target. With null, the loaded messages 40 to 60 decide: 200
// lies behind them and gives 1, while 1 and even 50, between them, give -1. Equal numbers count as
// forwards.
test.each([
  ['to an older message', 50, 20, -1],
  ['to a newer message', 50, 80, 1],
  ['to one newer than the loaded ones', null, 200, 1],
  ['to one older than the loaded ones', null, 1, -1],
  ['to the middle of the loaded ones', null, 50, -1],
  ['to the current message', 60, 60, 1],
])('the direction of a jump %s', (_case, origin, target, expected) => {
  expect(jumpDirection([day, row(40), row(60)], origin, target)).toBe(expected);
});

test('a jump scrolls only to targets within 13 rows', () => {
  // The distance counts in both directions and 13 is still included. An index of -1 stands for no
  // row, so it is not near row 0 although the two differ by only one.
  expect([isNear(13, 0), isNear(14, 0), isNear(0, 13), isNear(0, -1)]).toEqual([
    true,
    false,
    true,
    false,
  ]);
});

test('the date floats only above messages', () => {
  const rows = [row(1), row(2), day, row(3)];
  // The row at the first index is returned only if it and the row at the second index are both
  // messages. With 1 and 2 the day divider comes next, with 2 and 3 it comes first, and -1 points
  // to no row.
  expect(floatingDateRow(rows, 0, 1)).toBe(rows[0]);
  expect(floatingDateRow(rows, 1, 2)).toBeUndefined();
  expect(floatingDateRow(rows, 2, 3)).toBeUndefined();
  expect(floatingDateRow(rows, -1, 0)).toBeUndefined();
});

// The row is message 5. A list is complete when `count` equals its length, and then it alone
// decides. In an incomplete list, 5 may be an unlisted mention only behind the last entry: after 4
// the message's own `mention_read` counts, but before 6 it would have been listed. Without a list,
// the text decides, provided that something is unread and this message isn't read.
test.each([
  ['on the list', { seqs: [5], count: 1 }, {}, {}, true],
  ['not on a complete list', { seqs: [4], count: 1 }, { mention_read: false }, {}, false],
  [
    'after the end of an incomplete list',
    { seqs: [4], count: 9 },
    { mention_read: false },
    {},
    true,
  ],
  [
    'missing within an incomplete list',
    { seqs: [6], count: 9 },
    { mention_read: false },
    {},
    false,
  ],
  ['by its text', { seqs: undefined, count: 1 }, {}, { mentionsMe: true }, true],
  ['by its text, but all are read', { seqs: undefined, count: 0 }, {}, { mentionsMe: true }, false],
  [
    'already read',
    { seqs: undefined, count: 1 },
    { mention_read: true },
    { mentionsMe: true },
    false,
  ],
])('recognises an unread mention: %s', (_case, state, message, more, expected) => {
  expect(isUnreadMention(row(5, message, more), state)).toBe(expected);
});

test('summarize tells what the visible rows mark as read', () => {
  const mentions = { seqs: [3, 4, 2 ** 52], count: 3 };
  // `toBe` demands the shared constant itself, not an equal object, so a caller can compare by
  // identity.
  expect(summarize([day, unread], mentions)).toBe(NOTHING_VISIBLE);
  const rows = [
    unread,
    row(3),
    row(4, { kind: 'deleted' }),
    row(2 ** 52, { private: true }),
    row(0, { seq: null }),
  ];
  // Dividers are passed over, so the key is that of message 3. `publicSeq` ignores the private
  // number 2 ** 52 and the missing one, but counts the deleted message 4. The mentions do the
  // reverse: 4 is left out although it is listed, and 2 ** 52 is kept.
  expect(summarize(rows, mentions)).toEqual({
    key: 'seq:3',
    seq: 3,
    publicSeq: 4,
    unreadMentions: [3, 2 ** 52],
  });
});

test('hidden people’s messages behind the last row are marked as read with it', () => {
  const rows = [row(1), row(2), row(2 ** 52, { private: true })];
  const messages = [
    ...rows.map(({ m }) => m),
    aMessage({ seq: 3 }),
    aMessage({ seq: 4 }),
    aMessage({ seq: null }),
  ];
  // The private row at the end doesn't hide the fact that 2 is the last public number shown.
  // Messages 3 and 4 follow it without a row; the one without a number is left out.
  expect(hiddenEnd(rows, messages)).toEqual([3, 4]);
  expect(hiddenEnd(rows, messages.slice(0, 3))).toEqual([]);
  // The hidden 3 and 4 lift `publicSeq` from 2 to 4 and add the mention in 4, while 5 stays unread
  // because it lies beyond them.
  const { publicSeq, unreadMentions } = summarize(rows, { seqs: [1, 4, 5], count: 3 }, [3, 4]);
  expect([publicSeq, unreadMentions]).toEqual([4, [1, 4]]);
});

test('a window opens at its unread divider, else at its anchor, else at its end', () => {
  const rows = [day, row(1), unread, row(2), row(3, { kind: 'deleted' })];
  expect(startingRow({ rows, anchor: 2, atUnread: true })).toBe(2);
  expect(startingRow({ rows, anchor: 2, atUnread: false })).toBe(3);
  // The anchor's own row is a deleted message, so it isn't used as a starting row and the window
  // opens at its end.
  expect(startingRow({ rows, anchor: 3, atUnread: false })).toBeUndefined();
  // Without an anchor the end wins, even over an unread divider that is present.
  expect(startingRow({ rows, anchor: null, atUnread: true })).toBeUndefined();
  // All unread messages are from hidden people.
  expect(startingRow({ rows: rows.slice(0, 2), anchor: 2, atUnread: true })).toBe(1);
});

test('a new timeline layer shows only when it is ready; a change of rights removes the old one at once', () => {
  // Only the key and the access are filled in; the cast hides that the rest is absent.
  const model = (key: string, access = 'member') => ({ key, access }) as TimelineModel;
  const [first, again, next] = [model('1'), model('1'), model('2')];
  let state = updateTimeline({ incoming: undefined, shown: undefined }, first);
  expect(state.shown).toBeUndefined();
  state = showTimeline(state, '1');
  // A model with the key of the shown one replaces it at once, without waiting in `incoming`.
  expect(updateTimeline(state, again).shown).toBe(again);
  expect(updateTimeline(state, undefined, 'member').shown).toBe(first);
  // The shown layer was built for 'member'. While nothing is incoming it stays for the same
  // access, but must not outlive a change to another.
  expect(updateTimeline(state, undefined, 'admin').shown).toBeUndefined();
  state = updateTimeline(state, next);
  expect(state).toEqual({ incoming: next, shown: first });
  // A report of readiness for a key that isn't incoming returns the same state object, so a late
  // one changes nothing.
  expect(showTimeline(state, 'other')).toBe(state);
  expect(showTimeline(state, '2').shown).toBe(next);
});

/**
 * The starting point is a message opened by its address whose window is loaded around it, which
 * gives 'flash'. Each case below changes only what it is about.
 */
const target = {
  seq: 7,
  isInitial: true,
  isScoped: false,
  isLoaded: true,
  hasFailed: false,
  windowAnchor: 7,
  entryAnchor: 'seq',
  hasStartingRow: true,
};
test.each([
  ['nothing is loaded yet', { isLoaded: false }, 'wait'],
  ['it could not be loaded', { hasFailed: true }, 'wait'],
  ['the window was opened there', {}, 'flash'],
  ['the message is gone', { windowAnchor: null, hasStartingRow: false }, 'unavailable'],
  ['the address changed', { isInitial: false }, 'jump'],
  ['the chat was open at another place', { windowAnchor: null, entryAnchor: 'bottom' }, 'jump'],
  ['only some people are shown', { isScoped: true }, 'jump'],
])('opening a message by its address when %s', (_case, change, expected) => {
  expect(routeJump({ ...target, ...change })).toBe(expected);
});

test('only positive whole numbers are read as a message’s number', () => {
  const given = ['7', '', '0', '-1', '1.5', 'seven', undefined, String(2 ** 53)];
  // 2 ** 53 is refused because numbers from there on are no longer exact. `map` also passes the
  // index, so an optional second parameter of `readSeq` would silently receive it.
  expect(given.map(readSeq)).toEqual([7, ...given.slice(1).map(() => undefined)]);
});
