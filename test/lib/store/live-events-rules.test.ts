/*
 * Checks two pure rules for live messages with tables of cases, without a server or a signed-in
 * store. `joinWindow` decides which arrivals may be added to the loaded window, and `withNewest`
 * computes the chat list's entry after an event, or null if nothing changes. The phone module is
 * imported just for its effects, as it sets up the mocked app state when it loads.
 */
import './live-phone';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { withNewest } from '@/lib/store/live/live-previews';
import { type AcceptedMessage, joinWindow } from '@/lib/store/window/window-arrivals';

/**
 * Numbers from here on belong to private messages, which `message` marks as such. They lie far
 * above ordinary numbers, so they can't be checked for a gap.
 */
const PRIVATE = 2 ** 52;
const message = (seq: number) =>
  ({ id: `m${seq}`, seq, ...(seq >= PRIVATE && { private: true }) }) as AcceptedMessage;
const window: MessageRecord[] = [message(8), message(9), message(10)];

// The window holds 8, 9 and 10. News 11, 13, 14 lets 11 join and reports a gap, since 12 is
// missing. News 12, 13 adds nothing, as 11 is missing already.
test.each([
  { case: 'the next messages join', news: [11, 12], joining: [11, 12] },
  { case: 'known messages join, older ones don’t', news: [7, 10, 11], joining: [10, 11] },
  { case: 'messages after a gap don’t join', news: [12, 13], joining: [], gap: true },
  { case: 'messages before a gap join', news: [11, 13, 14], joining: [11], gap: true },
  { case: 'private messages need no predecessor', news: [PRIVATE + 3], joining: [PRIVATE + 3] },
  {
    case: 'a window of older messages stays as it is',
    news: [11, PRIVATE],
    hasNewer: true,
    joining: [],
  },
  { case: 'only messages in the window change', changes: [7, 9, 11], joining: [9] },
  { case: 'a new message may change at once', news: [11], changes: [11], joining: [11, 11] },
])(
  'joining the window: $case',
  ({ news = [], changes = [], hasNewer = false, joining, gap = false }) => {
    const arrivals = [
      ...news.map((seq) => ({ message: message(seq), isNew: true })),
      ...changes.map((seq) => ({ message: message(seq), isNew: false })),
    ];
    const result = joinWindow(arrivals, window, 10, hasNewer);
    expect({ ...result, joining: result.joining.map(({ seq }) => seq) }).toEqual({ joining, gap });
  },
);

/**
 * One message is unread here, 10 - 9. The next one, 11, makes it 2, and so does the user's own 11,
 * because 10 is still unread. With the user's own 10 nothing unread lies before it, so the count
 * falls to 0.
 */
const chat = { last_seq: 10, last_read_seq: 9, preview_rev: 4, last_text: 'old' } as ChatRecord;
const event = { seq: 10, preview: 'new', sender: 'Ann', sender_id: 'ann', at: 1 };

test.each([
  { case: 'a new message', event: { seq: 11 }, becomes: { last_seq: 11, unread: 2 } },
  { case: 'an older message', event: { seq: 9, rev: 9 }, becomes: null },
  { case: 'a newer copy', event: { rev: 5 }, becomes: { last_text: 'new', preview_rev: 5 } },
  { case: 'an older copy', event: { rev: 3 }, becomes: null },
  { case: 'a copy without a revision', event: {}, becomes: null },
  { case: 'the message itself, after its preview', event: {}, source: 'chat', becomes: null },
  {
    case: 'the user’s own next message',
    event: { sender_id: 'me' },
    becomes: { unread: 0 },
    rev: null,
  },
  {
    case: 'the user’s own message after an unread one',
    event: { seq: 11, sender_id: 'me' },
    becomes: { unread: 2 },
  },
] as const)('the chat list after $case', ({ becomes, source = 'account', ...more }) => {
  // Tests for the key rather than the value, since a `rev` of null is a case of its own: a preview
  // held without a revision.
  const held = 'rev' in more ? { ...chat, preview_rev: more.rev } : chat;
  const next = withNewest(held, { ...event, ...more.event }, source as 'chat' | 'account', 'me');
  // Compares just the fields that the case names. A null result passes through `&&` and is
  // compared as null.
  const told = Object.keys(becomes ?? {}) as (keyof ChatRecord)[];
  expect(next && Object.fromEntries(told.map((field) => [field, next[field]]))).toEqual(becomes);
});
