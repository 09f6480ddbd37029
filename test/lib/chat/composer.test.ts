/*
 * Checks the pure rules of the message field: which bar stands below the timeline, when a text or
 * a key press may send, and which mention is being typed. Most tables start from one permissive
 * set of rights and change a few fields, so each row shows what that change alone decides. Only
 * the sign-out test touches shared state, the module-wide map of last send times.
 */
import { forgetSession } from '@/lib/store/session/session-memory';
import { lastSendAt } from '@/ui/chat/composer/last-send';
import { matching, mentionQuery, withMention } from '@/ui/chat/composer/mentions';
import {
  barFor,
  isBlankText,
  isSendingKey,
  secondsLeft,
  sideButton,
  textRefusal,
  type WritingRights,
} from '@/ui/chat/composer/rules';

/**
 * The change is spread last, so a row overrides just the fields it names.
 */
const rights = (change: Partial<WritingRights> = {}): WritingRights => ({
  canSend: true,
  isChannel: false,
  isMember: true,
  isTeam: false,
  writeBanned: false,
  mutedUntil: null,
  textOff: false,
  mediaOff: false,
  richMedia: true,
  restricted: false,
  ...change,
});

const NOBODY = 'Only admins can write messages';

// The rows also fix which rule wins: a banned outsider reads about the mute, not about missing
// membership, and a banned subscriber keeps the notifications bar. `textOff` blocks writing only
// together with `mediaOff`.
test.each<[string, Partial<WritingRights>, string]>([
  ['a member', {}, 'writing'],
  ['a subscriber', { isChannel: true }, 'notifications'],
  ['the admin of a channel', { isChannel: true, isTeam: true }, 'writing'],
  ['a banned subscriber', { isChannel: true, writeBanned: true }, 'notifications'],
  ['somebody who may send pictures only', { textOff: true }, 'writing'],
  ['somebody who may send nothing', { textOff: true, mediaOff: true }, NOBODY],
  ['a banned member', { writeBanned: true }, 'An admin has muted you in this group'],
  [
    'a banned outsider',
    { writeBanned: true, canSend: false },
    'An admin has muted you in this group',
  ],
  ['an outsider', { canSend: false }, 'You aren’t a member of this group'],
  ['the student of a closed chat', { canSend: false, restricted: true }, 'Chat closed'],
])('the bar below the timeline for %s', (_, change, expected) => {
  const bar = barFor(rights(change));
  expect(bar.kind === 'blocked' ? bar.why : bar.kind).toBe(expected);
});

test('the bar tells muted members when their mute ends', () => {
  // Tomorrow by the local calendar keeps the mute's end in the future at any hour the test runs.
  const tomorrow = new Date();
  tomorrow.setDate(tomorrow.getDate() + 1);
  tomorrow.setHours(9, 30);
  const bar = barFor(rights({ writeBanned: true, mutedUntil: tomorrow.getTime() }));
  expect(bar).toMatchObject({ why: expect.stringMatching(/^An admin has muted you until .*9:30/) });
});

// Slow mode counts in seconds, the times in milliseconds, and now is 100,000. After 90,000 ten of
// 30 seconds have passed, so 20 remain. A rest of 1 ms rounds up to 1, so zero means that the wait
// is really over.
test.each([
  [30, undefined, 0],
  [30, 90_000, 20],
  [30, 99_999, 30],
  [30, 70_001, 1],
  [30, 70_000, 0],
  [0, 99_999, 0],
])('slow mode of %d s, last message at %s: %d s left', (slow, last, left) => {
  expect(secondsLeft(slow, last, 100_000)).toBe(left);
});

test('signing out resets the wait of slow mode', () => {
  lastSendAt.set('lobby', 1);
  forgetSession();
  expect(lastSendAt.size).toBe(0);
});

const ACADEMY = { richMedia: false };
test.each<[string, Partial<WritingRights>, boolean]>([
  ['see www.example.org', ACADEMY, false],
  ['HTTPS://EXAMPLE.ORG', ACADEMY, false],
  ['see http:// there', ACADEMY, true],
  ['www. is how it starts', ACADEMY, true],
  ['see www.example.org', { ...ACADEMY, mediaOff: true }, true], // left to the server
  ['see www.example.org', {}, true],
  ['🚀', { textOff: true }, false],
])('sending %j with the rights %j is allowed: %s', (text, change, mayGo) => {
  expect(textRefusal(text, rights(change)) === null).toBe(mayGo);
});

// Editing outranks blankness: even an emptied edit shows save.
test.each([
  [false, false, {}, 'send'],
  [false, true, {}, 'save'],
  [true, true, {}, 'save'],
  [true, false, {}, 'voice'],
  [true, false, { richMedia: false }, 'camera'],
  [true, false, { richMedia: false, mediaOff: true }, null],
])(
  'the side button with blank %s, editing %s, rights %j: %s',
  (isBlank, isEditing, change, button) => {
    expect(sideButton(isBlank, isEditing, rights(change))).toBe(button);
  },
);

// Direction marks and zero-width characters count as blank on their own, yet one visible character
// among them is enough to make a text.
test.each([
  ['', true],
  [' \n', true],
  ['\u200f\u200f', true],
  ['\u200b \u2067\u2069\ufeff', true],
  ['می\u200cخواهم', false],
  ['\u200f.', false],
  ['🏳️\u200d🌈', false],
])('%j counts as blank: %s', (text, isBlank) => {
  expect(isBlankText(text)).toBe(isBlank);
});

test.each([
  [{ key: 'Enter' }, true],
  [{ key: 'Enter', shiftKey: true }, false],
  [{ key: 'Enter', isComposing: true }, false],
  [{ key: 'Enter', keyCode: 229 }, false],
  [{ key: 'a' }, false],
])('the key press %j sends the message: %s', (press, sends) => {
  expect(isSendingKey(press)).toBe(sends);
});

// An empty string means that a mention has just begun, null that none is being typed. The @ must
// not follow a letter, and 33 letters are too many.
test.each([
  ['@', ''],
  ['hello @Gr', 'gr'],
  ['line\n@gr_1', 'gr_1'],
  ['ann@example', null],
  ['@gr ', null],
  ['@grâce', null],
  [`@${'a'.repeat(33)}`, null],
])('the handle being typed in %j is %j', (text, query) => {
  expect(mentionQuery(text)).toBe(query);
});

// The `$&` would insert the matched text if the handle were used as a plain replacement pattern;
// it has to arrive literally.
test('a picked member replaces the typed mention', () => {
  expect(withMention('mail a@b.c to @gr', 'grace$&')).toBe('mail a@b.c to @grace$& ');
  const people = ['Ann', 'Grace', 'Gregor', 'Ingrid'].map((name) => ({
    id: name,
    name,
    username: `x_${name}`,
    avatar: null,
  }));
  expect(matching(people, 'gr', 'Gregor').map(({ name }) => name)).toEqual(['Grace', 'Ingrid']);
});
