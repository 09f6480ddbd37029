/*
 * Checks the helpers behind the notification settings, which work without a screen or a server.
 * Typed text becomes a list of usernames, quiet hours are accepted or refused, and the form's
 * state becomes the input that is sent. For muting, a record of chats is filtered by sort and two
 * counts become a short summary.
 */
import type { ChatRecord } from '@/lib/records';
import { inputOf, isPeriod, usernamesIn } from '@/ui/settings/notifications/mention-form';
import { chatsOf, mutedSummary } from '@/ui/settings/notifications/muted-summary';

// Blanks, the Latin comma and the Arabic comma separate names, and blank text gives an empty list,
// not one empty name.
test.each([
  ['@user1 @user2', ['user1', 'user2']],
  ['@first, second، @third ', ['first', 'second', 'third']],
  [' \n ', []],
])('the usernames in %j are %j', (text, names) => {
  expect(usernamesIn(text)).toEqual(names);
});

// A period may run past midnight, as 22:00 to 07:00 does. The hour needs two digits, so 7:00
// fails, and at least one day is required.
test.each([
  ['22:00', '07:00', [1], true],
  ['7:00', '08:00', [1], false],
  ['24:00', '08:00', [1], false],
  ['22:60', '08:00', [1], false],
  ['22:00', '07:00', [], false],
])('quiet hours from %s to %s on days %j are valid: %s', (from, to, days, isRight) => {
  expect(isPeriod({ from, to, days })).toBe(isRight);
});

test('allowed people are sent even if everybody may mention the user', () => {
  // getTimezoneOffset counts the minutes from local time to UTC, so a phone at UTC+3 reports -180.
  // The sign is turned for tz: 180.
  const now = { getTimezoneOffset: () => -180 } as Date;
  expect(inputOf({ mode: 'all', allow: '@ann', blocked: '', quiet: [] }, now)).toEqual({
    mode: 'all',
    allow: ['ann'],
    blocked: [],
    quiet: [],
    tz: 180,
  });
});

test('chats are grouped by kind for muting, without saved messages', () => {
  // The spread comes last, so an explicit undefined role replaces 'member', and the chat 'left'
  // drops out of the lists.
  const chat = (id: string, more: Partial<ChatRecord>) => ({ id, role: 'member', ...more });
  const chats = Object.fromEntries(
    [
      chat('group', { kind: 'community', format: 'group' }),
      chat('channel', { kind: 'community', format: 'channel' }),
      chat('direct', { kind: 'dm' }),
      chat('notes', { kind: 'saved' }),
      chat('left', { kind: 'community', role: undefined }),
    ].map((one) => [one.id, one as ChatRecord]),
  );
  const of = (sort: Parameters<typeof chatsOf>[1]) => chatsOf(chats, sort).map(({ id }) => id);
  expect(of('all')).toEqual(['group', 'channel', 'direct']);
  expect(of('groups')).toEqual(['group']);
  expect(of('channels')).toEqual(['channel']);
  expect([mutedSummary(0, 0), mutedSummary(3, 0), mutedSummary(3, 1), mutedSummary(3, 3)]).toEqual([
    'None',
    'Notifications on',
    '1 of 3 muted',
    'All muted',
  ]);
});
