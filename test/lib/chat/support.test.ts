/*
 * Checks the rules of private support chats: how the remaining time is worded, when a chat is
 * closed, and who keeps access or may renew it.
 */
import { isSupportClosed } from '@/lib/private-requests/rules';
import type { ChatRecord, SupportRecord } from '@/lib/records';
import { isRenewable, isStillEntitled, timeLeft } from '@/ui/chat/support/support-rules';
import { aChat } from '../../records';

const MINUTE = 60_000;

// Time is rounded up, and hours begin only past 60 minutes: one millisecond more than that already
// reads 2 hours, and ten seconds read 1 minute.
test.each([
  [90 * MINUTE, '2 hours'],
  [60 * MINUTE + 1, '2 hours'],
  [60 * MINUTE, '60 minutes'],
  [59 * MINUTE + 1_000, '60 minutes'],
  [10_000, '1 minute'],
])('%i ms left in a private chat are shown as "%s"', (left, text) => {
  expect(timeLeft(left)).toBe(text);
});

test('a private chat is closed by its status or by the clock', () => {
  // The clock stands at 1000, and a chat that closes at 1000 is already closed. A null closing
  // time counts as closed, an undefined one as open.
  const at = (closes_at: number | null | undefined, status = 'open') =>
    isSupportClosed({ status, closes_at } as SupportRecord, 1_000);
  expect([at(1_001), at(1_000), at(9_000, 'closed'), at(null), at(undefined)]).toEqual([
    false,
    true,
    true,
    true,
    false,
  ]);
});

test.each<[string, SupportRecord['role'], Partial<ChatRecord> | null, boolean, boolean]>([
  ['of a group that the app does not know', 'coach', null, true, true],
  ['who owns the group', 'coach', { role: 'owner' }, true, true],
  ['who is one of its admins', 'coach', { role: 'admin' }, true, true],
  [
    'who is an admin where coaches read',
    'coach',
    { role: 'admin', private_to: 'coaches' },
    false,
    false,
  ],
  ['who is a member', 'student', {}, true, true],
  ['who has become an admin', 'student', { role: 'admin' }, false, false],
  ['whose group takes no requests', 'student', { private_chat: false }, true, false],
])('access to a private chat for a person %s (%s)', (_, role, group, entitled, renewable) => {
  // A null group becomes a missing record, which leaves both rights in place.
  const record = group ? aChat(group) : undefined;
  expect([isStillEntitled(role, record), isRenewable(role, record)]).toEqual([entitled, renewable]);
});
