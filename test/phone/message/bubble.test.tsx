/*
 * Draws single message bubbles and checks the words on them, the sentence given to screen readers,
 * and the callbacks their touches reach. `show` builds a message, renders it with fresh mocks and
 * hands back a `redraw` that changes props on the same mounted bubble, so state inside the bubble
 * carries over from one draw to the next. The two large tables compare spoken and visible text
 * across kinds of message. The later tests follow taps, picture loading and retries, moving the
 * fake clock by hand wherever the bubble waits.
 */
import 'react-native-gesture-handler/jestSetup';
import { act, fireEvent, render, screen, userEvent } from '@testing-library/react-native';
import { Image } from 'expo-image';
import { PRIVATE_SEQUENCE_START } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { Bubble, type BubbleProps, roleLabel } from '@/ui/message/Bubble';
import { aMessage, aPerson } from '../../records';

// Fake timers hold for the whole file: a bubble that waits does nothing more until a test advances
// the clock. The presses of `userEvent` advance it themselves, so awaiting them doesn't hang.
jest.useFakeTimers();
const user = userEvent.setup();

/**
 * New mocks for each `show`, so calls counted in one test can't leak into another.
 */
const handlers = () => ({
  onLongPress: jest.fn(),
  onReply: jest.fn(),
  onReact: jest.fn(),
  onRetry: jest.fn(),
  onJumpTo: jest.fn(),
  onName: jest.fn(),
});
/**
 * Shaped like a React ref, since the bubble reaches the bar through `current`. `react` returns the
 * emoji that the tap test later expects to be handed to `burst`.
 */
const bar = () => ({ current: { show: jest.fn(), react: jest.fn(() => '❤️'), burst: jest.fn() } });

function show(fields: Partial<MessageRecord> = {}, more: Partial<BubbleProps> = {}) {
  const on = handlers();
  const m = aMessage({ text: 'hello', ...fields });
  const quickReactions = bar();
  const props = { chatId: 'c1', m, mine: false, showName: true, isGroup: true, myId: 'me' };
  // Later spreads win: `changes` over `more`, and `more` over the mocks. A row with `onReply:
  // undefined` therefore takes the mock away, and whatever `more` holds stays in force on every
  // redraw.
  const draw = (changes: Partial<BubbleProps> = {}) => (
    <Bubble {...props} canReact quickReactions={quickReactions} {...on} {...more} {...changes} />
  );
  const { rerender } = render(draw());
  return {
    ...on,
    m,
    bar: quickReactions.current,
    redraw: (to: Partial<BubbleProps>) => rerender(draw(to)),
  };
}

/** The view with the message's text for screen readers. */
const speaker = () =>
  screen.UNSAFE_root.findAll(
    ({ type, props }) => typeof type === 'string' && !!props.accessibilityActions,
  )[0];
/**
 * Gives an empty list when no view carries actions, so the deleted message and the measuring copy
 * can be compared with [].
 */
const actions = () =>
  ((speaker()?.props.accessibilityActions ?? []) as { name: string }[]).map(({ name }) => name);

/**
 * Months count from zero, so 4 is May. The date is built from local parts, which makes it read
 * 9:41 AM in whatever time zone the tests run.
 */
const nine = new Date(2026, 4, 20, 9, 41).getTime();

// The sentence has a fixed order: sender, role, text, edit mark, time, then the sending state and
// the reactions. Two people under 🔥 are read as "🔥 2". The name is dropped outside a group, except
// in the chat `sup_1`, and a deleted message keeps its reactions to itself.
test.each<[string, Partial<MessageRecord>, Partial<BubbleProps>]>([
  ['ann, hello, 9:41 AM', {}, {}],
  [
    'ann, Owner, hello, Edited, 9:41 AM',
    { sender: { ...aPerson('ann'), role: 'owner' }, edited_at: 5 },
    {},
  ],
  [
    'You, hello, 9:41 AM, Sent, 🔥 2, Rocket 1',
    { reactions: { '🔥': ['a', 'b'], ':s_rocket:': ['c'] } },
    { mine: true },
  ],
  ['You, hello, 9:41 AM, Waiting to send', { seq: null, status: 'pending' }, { mine: true }],
  [
    'You, hello, 9:41 AM, Couldn’t send. Tap to retry.',
    { seq: null, status: 'failed' },
    { mine: true },
  ],
  ['Private from ann, hello, 9:41 AM', { private: true }, {}],
  ['hello, 9:41 AM', {}, { isGroup: false }],
  ['ann, hello, 9:41 AM', {}, { isGroup: false, chatId: 'sup_1' }],
  [
    'ann, 🎤 Voice message, 9:41 AM, Message actions',
    { kind: 'voice', text: '', media: { key: 'a.m4a' } },
    {},
  ],
  ['ann, Forwarded from Bea, hello, 9:41 AM', { fwd: { name: 'Bea' } }, {}],
  [
    'ann, This message was deleted., 9:41 AM',
    { kind: 'deleted', text: '', reactions: { '🔥': ['a'] } },
    {},
  ],
])('a screen reader says "%s"', (sentence, fields, more) => {
  show({ created_at: nine, ...fields }, more);
  // Time formatting may put a no-break space (U+00A0) or a narrow one (U+202F) before AM,
  // depending on the locale data. Both become plain spaces, so the table can be typed normally.
  expect(speaker()?.props.accessibilityLabel?.replace(/[\u00a0\u202f]/g, ' ')).toBe(sentence);
});

// Each row gives message fields, props, the texts that must show and the texts that must not. A
// text has to match a whole text element, so "ann" may be absent while "Private from ann" shows.
test.each<[string, Partial<MessageRecord>, Partial<BubbleProps>, string[], string[]]>([
  [
    'a message in a group',
    { sender: { ...aPerson('Ann'), role: 'owner' } },
    {},
    ['Ann', 'Owner', 'hello'],
    ['Edited 9:41 AM'],
  ],
  ['a message in a direct chat', {}, { isGroup: false }, ['hello'], ['ann']],
  ['the user’s own message', {}, { mine: true }, ['hello'], ['ann']],
  ['an edited message', { edited_at: 5 }, {}, ['Edited 9:41 AM'], []],
  ['an unreadable poll', { kind: 'poll', text: 'Tea?' }, {}, ['Tea?'], []],
  ['a missing picture', { kind: 'image', text: '' }, {}, ['📷 Photo'], []],
  [
    'a message of an unknown kind',
    { kind: 'sketch' as MessageRecord['kind'], text: '' },
    {},
    ['Update the app to see this message.'],
    [],
  ],
  [
    'a forwarded message',
    { fwd: { name: 'Bea', chat: 'Club' } },
    {},
    ['Forwarded from Bea · Club'],
    [],
  ],
  [
    'a reply',
    { reply_to: 4, reply_preview: { name: 'Bea', text: 'really?', kind: 'text' } },
    {},
    ['Bea', 'really?', 'hello'],
    [],
  ],
  [
    'a reply to the status of a support chat',
    { reply_to: 4, reply_preview: { name: 'Bea', text: 'أُغلقت المحادثة الخاصة', kind: 'system' } },
    {},
    ['Chat closed'],
    ['Bea'],
  ],
  [
    'a deleted message',
    { kind: 'deleted', edited_at: 5, fwd: { name: 'Bea' }, reactions: { '👍': ['a'] } },
    {},
    ['This message was deleted.'],
    ['hello', 'Edited 9:41 AM', 'Forwarded from Bea', '👍'],
  ],
  [
    'a hidden message',
    { hidden: true, text: '' },
    {},
    ['Content hidden under community rules'],
    ['hello'],
  ],
  [
    'a private message',
    { seq: PRIVATE_SEQUENCE_START + 1, created_at: 1 },
    {},
    ['Private from ann', 'hello'],
    ['ann'],
  ],
  ['the user’s own private message', { private: true }, { mine: true }, ['Private'], []],
  [
    'a reply to a video without text',
    { reply_to: 4, reply_preview: { name: 'Bea', text: '', kind: 'video' } },
    {},
    ['Bea', '🎬 Video'],
    [],
  ],
  [
    'a system message',
    { kind: 'system', text: 'انضم إلى المجموعة' },
    {},
    ['ann joined the group'],
    [],
  ],
  [
    'a system message in a support chat',
    { kind: 'system', text: 'أُغلقت المحادثة الخاصة' },
    { chatId: 'sup_1' },
    ['Chat closed'],
    [],
  ],
])('a bubble shows %s', (_, fields, more, shown, absent) => {
  // `fields` comes last so that a row can set its own time, as the private message does with
  // `created_at: 1`.
  show({ created_at: nine, ...fields }, more);
  // Turns a text into a pattern for the whole element: "Tea?" becomes Tea\? between the anchors.
  // Each space also matches a no-break space, and direction marks are allowed at both ends. Only
  // the full stop and the question mark are escaped, so a row with brackets or a plus sign needs
  // those added to the class.
  const plain = (text: string) => {
    const words = text.replace(/[.?]/g, '\\$&').replaceAll(' ', '\\s');
    return new RegExp(`^[\u200e\u200f]*${words}[\u200e\u200f]*$`);
  };
  for (const text of shown) expect(screen.queryAllByText(plain(text))).not.toEqual([]);
  for (const text of absent) expect(screen.queryAllByText(plain(text))).toEqual([]);
});

test.each([
  ['owner', '', 'Owner'],
  ['admin', 'Captain', 'Captain'],
  ['member', '', ''],
] as const)(
  'a sender with the role %s and the title "%s" is labelled "%s"',
  (role, title, label) => {
    // A title replaces the name of the role: an admin titled Captain is labelled Captain. Without
    // a title an owner gets Owner, and a plain member gets an empty label.
    expect(roleLabel(role, title)).toBe(label);
  },
);

test('a system message keeps the direction of its sentence, whatever the name’s', () => {
  // The Arabic name opens an English sentence. A direction guessed from the first letter would be
  // right to left, so the style has to state it.
  show({ kind: 'system', text: 'انضم إلى المجموعة', sender: { ...aPerson('ann'), name: 'سارة' } });
  expect(screen.getByText(/joined the group/)).toHaveStyle({ writingDirection: 'ltr' });
});

test('reactions keep their order, and a tap adds or removes the user’s own', async () => {
  const { onReact, m, redraw } = show({ reactions: { '🔥': ['a'], '👍': ['a', 'me'] } });
  // The matches come in the order of the tree, so comparing their labels also proves the order of
  // the chips. The user is `me`, who is among those under 👍, and that is why this chip offers a
  // removal.
  const chips = screen.getAllByRole('button', { name: /^(🔥|Remove 👍)/ });
  expect(chips.map((chip) => chip.props.accessibilityLabel)).toEqual([
    '🔥, 1',
    'Remove 👍 reaction, 2',
  ]);
  await user.press(chips[0]!);
  await user.press(chips[1]!);
  // Pressing a reaction the user hasn't given passes its emoji, and pressing their own passes
  // null. The mocks don't change `m`, so both chips keep their first meaning during the two
  // presses.
  expect(onReact.mock.calls).toEqual([
    [m, '🔥'],
    [m, null],
  ]);
  // Without the right to react the chips still show their counts, but they can't be pressed.
  redraw({ canReact: false });
  expect(screen.getByRole('button', { name: '🔥, 1' })).toBeDisabled();
});

test.each<[string, Partial<MessageRecord>, Partial<BubbleProps>, string[]]>([
  ['a message', {}, {}, ['quickReactions', 'like', 'messageActions', 'reply']],
  [
    'a message that can’t get replies or reactions',
    {},
    { onReply: undefined, canReact: false },
    ['messageActions'],
  ],
  ['a deleted message', { kind: 'deleted' }, {}, []],
  ['a copy for measuring', {}, { measurement: true }, []],
])('the actions for screen readers on %s', (_, fields, more, offered) => {
  show(fields, more);
  expect(actions()).toEqual(offered);
});

test('a failed message offers a retry', async () => {
  const { onRetry, m } = show({ seq: null, status: 'failed' }, { mine: true });
  // The exact list matters: reply and the reactions are not offered, although `show` passed
  // handlers for them.
  expect(actions()).toEqual(['messageActions', 'retry']);
  await user.press(screen.getByText(/Couldn’t send/));
  expect(onRetry.mock.calls).toEqual([[m]]);
});

/** Sends touches as the system does: to the innermost view, and up from there. */
function tap(text: string | RegExp, time: number) {
  // One finger at a fixed point, so the touch never counts as a drag. The end event repeats the
  // place with an empty `touches`, because no finger is left on the screen.
  const at = { pageX: 5, pageY: 5, touches: [{}] };
  const target = screen.getAllByText(text)[0]!;
  fireEvent(target, 'touchStart', { nativeEvent: { ...at, timestamp: time } });
  fireEvent(target, 'touchEnd', { nativeEvent: { ...at, timestamp: time + 40, touches: [] } });
}

test('one tap opens the quick reactions, two add one, and neither affects another message', () => {
  const { bar: quick, m, redraw } = show();
  const box = { x: 1, y: 2, width: 30, height: 40 };
  const { View } = require('react-native') as typeof import('react-native');
  // There is no native layout in a test, so the measurement is faked. Its callback gets 1, 2, 30
  // and 40, the same numbers as in `box`.
  jest
    .spyOn(
      View.prototype as unknown as { measureInWindow: (done: Function) => void },
      'measureInWindow',
    )
    .mockImplementation((done) => done(1, 2, 30, 40));

  tap('hello', 1000);
  // One tap might be the first of two, so nothing may open at once. After 200 ms without a second
  // tap the bar is shown.
  expect(quick.show).not.toHaveBeenCalled();
  act(() => jest.advanceTimersByTime(200));
  expect(quick.show.mock.calls).toEqual([[m, box, expect.any(Function)]]);

  // The clock stands still between these taps; only their timestamps differ, by 100 ms. They count
  // as a double tap, and the 500 ms that follow prove that no late single tap opens the bar as
  // well.
  tap('hello', 2000);
  tap('hello', 2100);
  act(() => jest.advanceTimersByTime(500));
  expect(quick.react.mock.calls).toEqual([[m]]);
  expect(quick.burst.mock.calls).toEqual([['❤️', box]]);
  expect(quick.show).toHaveBeenCalledTimes(1);

  tap('hello', 3000);
  // The same mounted bubble gets another message while the tap is still waiting. The count stays
  // at 1, so the waiting tap was dropped and not applied to the new message.
  redraw({ m: aMessage({ seq: 9, text: 'another' }) });
  act(() => jest.advanceTimersByTime(500));
  expect(quick.show).toHaveBeenCalledTimes(1);
});

/**
 * Reads the props afresh on each call, since a retry or a redraw can replace them.
 */
const picture = () =>
  screen.UNSAFE_getByType(Image).props as {
    source: { uri: string };
    cachePolicy: string;
    onError: () => void;
  };

test('a private picture isn’t cached, and opens only once the server has accepted it', () => {
  const media = { key: 'c/1/p_a.jpg', tkey: 'c/1/p_s.jpg', w: 4, h: 3 };
  // A null `seq` stands for a picture the server hasn't accepted yet. The bubble draws the smaller
  // file from `tkey`, and its button stays disabled until the redraw brings a private sequence
  // number.
  const { redraw, m } = show({ kind: 'image', text: '', seq: null, private: true, media });
  expect(picture()).toMatchObject({ cachePolicy: 'none' });
  expect(picture().source.uri).toMatch(/p_s\.jpg$/);
  expect(screen.getByRole('button', { name: /^Photo/ })).toBeDisabled();
  redraw({ m: { ...m, seq: PRIVATE_SEQUENCE_START + 1 } });
  expect(screen.getByRole('button', { name: /^Photo/ })).not.toBeDisabled();
});

test('a picture that fails to load says so, and loads again on a press', () => {
  const key = { key: 'c/1/a.jpg' };
  show({ kind: 'image', text: '', media: key });
  // Four attempts fail. After the first three the clock moves 1500, 3000 and 4500 ms, growing
  // pauses in which the picture can try again; after the fourth the button appears without any
  // wait.
  for (const pause of [1500, 3000, 4500, 0]) {
    // Keeps the handler of this attempt, so that the second call below comes from the same attempt
    // even if the first one has changed the image.
    const failed = picture();
    act(() => failed.onError());
    act(() => failed.onError()); // a late error of the same attempt
    act(() => jest.advanceTimersByTime(pause));
  }
  fireEvent.press(screen.getByRole('button', { name: 'Media unavailable. Try again' }));
  // The new attempt bypasses the cache, so a bad stored copy can't be served again.
  expect(picture().cachePolicy).toBe('none');
});

test('a picture switches to the server’s file when the local one is gone', () => {
  const media = { key: 'c/1/a.jpg' };
  const { redraw, m } = show({
    kind: 'image',
    text: '',
    media,
    local_uri: 'file:///a.jpg',
    seq: null,
  });
  expect(picture().source.uri).toBe('file:///a.jpg');
  // The redraw keeps the bubble mounted, so a source remembered from the first draw would show up
  // here.
  redraw({ m: { ...m, seq: 5, local_uri: undefined } });
  expect(picture().source.uri).toMatch(/m\/c\/1\/a\.jpg$/);
});
