/*
 * Checks how incoming messages are merged into the window of messages that a chat shows. The merge
 * helper sends every case through the same two steps: newerCopies compares revisions with the held
 * messages, then mergeTimeline puts the remaining ones in place. The cases cover which copy of a
 * message wins, when an unsent message and the server's copy are one, the order of the result and
 * the fields that outlive a replacement. The last test guards the identity of arrays and messages
 * that haven't changed.
 */
import { PRIVATE_SEQUENCE_START as PRIVATE } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { mergeTimeline, newerCopies } from '@/lib/store/window/timeline-merge';
import { aChat, aMessage, aPerson } from '../../records';

const ME = 'u_bob';
const mine = (fields: Partial<MessageRecord>) => aMessage({ sender: aPerson('bob'), ...fields });
/**
 * An unsent message has no number yet. Its text equals its id, so the lists of shown texts tell
 * which copy survived.
 */
const unsent = (id: string, fields: Partial<MessageRecord> = {}) =>
  mine({ id, seq: null, text: id, status: 'pending', ...fields });
/**
 * Relies on aMessage giving each number its own text, such as "text 1", and a later time than the
 * number before it.
 */
const history = (...seqs: number[]) => seqs.map((seq) => aMessage({ seq }));

/** Applies the revision rule and merges, as for every page and live event. */
function merge(
  held: MessageRecord[],
  incoming: MessageRecord[],
  { prepend = false, chat = aChat() } = {},
) {
  return mergeTimeline(held, newerCopies(held, incoming, prepend), chat, ME, prepend);
}
const shown = (messages: MessageRecord[]) => messages.map(({ text }) => text);

describe('the revision rule', () => {
  // The copies differ in revision and text alone, so the shown text tells which one was kept.
  const copy = (rev: number | undefined, text: string) => aMessage({ seq: 7, rev, text });
  // Just a strictly lower revision loses: against a held 5, a 3 is dropped, while another 5 or a
  // copy without a revision is taken.
  test.each([
    ['an older copy is dropped', [copy(5, 'five')], [copy(3, 'three')], ['five']],
    ['an equal copy is taken', [copy(5, 'five')], [copy(5, 'again')], ['again']],
    ['a copy without revision is taken', [copy(5, 'five')], [copy(undefined, 'plain')], ['plain']],
    ['of two new copies the newer stays', [], [copy(4, 'four'), copy(2, 'two')], ['four']],
    ['the newer copy stays in either order', [], [copy(2, 'two'), copy(4, 'four')], ['four']],
  ])('%s', (_name, held, incoming, expected) => {
    expect(shown(merge(held, incoming))).toEqual(expected);
  });

  test('the newer copy stays on an older page too', () => {
    expect(shown(merge([], [copy(2, 'two'), copy(4, 'four')], { prepend: true }))).toEqual([
      'four',
    ]);
  });
});

describe('one bubble for a message', () => {
  // An unsent message and a numbered one are the same if they share the id and the sender is the
  // user or hidden. The numbered copy wins whichever comes first. Under another member's name the
  // same id means a different message, and both stay.
  test.each<[string, MessageRecord[], MessageRecord[], string[]]>([
    [
      'the server’s copy replaces the unsent one, at its own time',
      [...history(1), unsent('mine'), unsent('later')],
      [mine({ id: 'mine', seq: 2, text: 'accepted' })],
      ['text 1', 'accepted', 'later'],
    ],
    [
      'an unsent copy after the accepted one changes nothing',
      [mine({ id: 'mine', seq: 2, text: 'accepted' })],
      [unsent('mine', { status: 'failed' })],
      ['accepted'],
    ],
    [
      'the server’s copy replaces the unsent one even if its sender is hidden',
      [unsent('mine')],
      [aMessage({ id: 'mine', text: 'anonymous', sender: { ...aPerson('anon_1'), anon: true } })],
      ['anonymous'],
    ],
    [
      'another member’s message with the same id replaces nothing',
      [unsent('mine')],
      [aMessage({ id: 'mine', text: 'strange' })],
      ['strange', 'mine'],
    ],
  ])('%s', (_name, held, incoming, expected) => {
    expect(shown(merge(held, incoming))).toEqual(expected);
  });
});

describe('order', () => {
  // Gives all messages the same time, so that something other than time has to decide their order.
  const at = (text: string, fields: Partial<MessageRecord>) =>
    aMessage({ id: text, text, created_at: 5, ...fields });
  const whisper = at('whisper', { seq: PRIVATE + 1, private: true });

  // The whisper has the same time and number in both of its cases, yet goes last with a live event
  // and first with an older page: prepend decides its place. In the case of the changed time,
  // 150,000 lies between the times of messages 2 and 3, so message 1 moves there.
  test.each<[string, MessageRecord[], MessageRecord[], boolean, string[]]>([
    [
      'messages of the same time are sorted by number',
      [at('two', { seq: 2 })],
      [at('one', { seq: 1 })],
      false,
      ['one', 'two'],
    ],
    [
      'a new private message goes last',
      [at('one', { seq: 1 }), at('two', { seq: 2 })],
      [whisper],
      false,
      ['one', 'two', 'whisper'],
    ],
    [
      'a private message of an older page goes first',
      [at('one', { seq: 1 })],
      [whisper],
      true,
      ['whisper', 'one'],
    ],
    [
      'a message whose time changed moves',
      history(1, 2, 3),
      [aMessage({ seq: 1, created_at: 150_000 })],
      false,
      ['text 2', 'text 1', 'text 3'],
    ],
    [
      'unsent messages stay last',
      [...history(1), unsent('mine')],
      [unsent('second'), ...history(2)],
      false,
      ['text 1', 'text 2', 'mine', 'second'],
    ],
  ])('%s', (_name, held, incoming, prepend, expected) => {
    // The owner's role is needed for the whisper to show at all; with the default chat the same
    // message is left out, as the next test checks.
    expect(shown(merge(held, incoming, { prepend, chat: aChat({ role: 'owner' }) }))).toEqual(
      expected,
    );
  });

  test('others’ private messages are left out', () => {
    expect(merge([], [whisper])).toEqual([]);
  });
});

// A replacement takes all fields of the incoming copy except those in the last column, which are
// kept from the held copy or cleared.
test.each<[string, MessageRecord, MessageRecord, Partial<MessageRecord>]>([
  [
    'a picture keeps its file on this device',
    unsent('mine', { kind: 'image', local_uri: 'file:///a.jpg' }),
    mine({ id: 'mine', kind: 'image' }),
    { local_uri: 'file:///a.jpg' },
  ],
  [
    'a video doesn’t keep its file on this device',
    unsent('mine', { kind: 'video', local_uri: 'file:///a.mp4' }),
    mine({ id: 'mine', kind: 'video' }),
    { local_uri: undefined },
  ],
  [
    'a copy without mention flags keeps the held ones',
    aMessage({ mentions_me: true, mention_read: false }),
    aMessage({ text: 'edited' }),
    { text: 'edited', mentions_me: true, mention_read: false },
  ],
  [
    'a deleted message mentions nobody',
    aMessage({ mentions_me: true }),
    aMessage({ kind: 'deleted' }),
    { mentions_me: undefined },
  ],
])('%s', (_name, held, incoming, expected) => {
  const [message, ...others] = merge([held], [incoming]);
  expect(others).toEqual([]);
  // toEqual treats an undefined field like an absent one, so an expected undefined means that the
  // held value wasn't carried over.
  expect({ ...message }).toEqual({ ...incoming, ...expected });
});

test('a merge without changes returns the same window, and no merge mutates the given one', () => {
  const held = history(...Array.from({ length: 400 }, (_, index) => index + 1));
  const before = [...held];
  // The clones are equal but are different objects, so the merge must compare contents to find
  // that nothing has changed.
  expect(merge(held, structuredClone(held.slice(100, 140)))).toBe(held);
  // One edit and one new message: 400 + 1 = 401 rows. Index 8 holds message 9, which neither
  // touches, so it must be the very same object.
  const merged = merge(held, [aMessage({ seq: 7, text: 'edited' }), ...history(401)]);
  expect(merged).toHaveLength(401);
  expect(merged[8]).toBe(held[8]);
  // The array was copied before the merges, so a row replaced or added in place would show up
  // here.
  expect(held).toEqual(before);
  // Index 6 is message 7, edited in the newer window but not in this one. Getting the old object
  // back shows that nothing from the other merge leaks in.
  expect(merge(held, [aMessage({ seq: 8, text: 'later' })])[6]).toBe(held[6]); // the old window still merges
});
