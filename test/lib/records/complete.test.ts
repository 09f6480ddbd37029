/*
 * Checks how raw answers from the server are made fit to render: missing fields get defaults,
 * values of the wrong type are dropped or replaced, and entries that can't be used are left out of
 * their list. The tests spread bad fields over a good record, or send only a few fields, and
 * compare the whole result. A single bad part shouldn't cost the user the rest of the answer. For
 * files and explore, an answer whose entries are all unreadable throws instead of passing for an
 * empty one.
 */
import {
  completeChats,
  completeCourse,
  completeExplore,
  completeFilesPage,
  completeInvitations,
  completeMessage,
  completeMessages,
  completeRequest,
} from '@/lib/records/complete';
import { aChat, aMessage } from '../../records';

test('a complete record stays the same object', () => {
  const message = aMessage({ reply_preview: { name: 'Ann', text: 'hi', kind: 'text' } });
  // toBe compares identity, so an equal copy would fail here. Code that compares references can
  // then tell that a complete record hasn't changed.
  expect(completeMessage(message)).toBe(message);
  const chat = aChat();
  expect(completeChats([chat])[0]).toBe(chat);
});

test('yes or no fields become booleans even if sent as 1 or 0', () => {
  const perms = { text: 0, media: 1, invite: 0, links: 1, polls: 1 };
  // null isn't a third way to say no: can_post has to stay null, while 0 and 1 turn into false and
  // true, also inside member_perms.
  const sent = { course: 0, paid: 1, can_post: null, member_perms: perms };
  expect(completeChats([{ ...aChat(), ...sent }])[0]).toMatchObject({
    course: false,
    paid: true,
    can_post: null,
    member_perms: { text: false, media: true, invite: false, links: true, polls: true },
  });
});

test('missing fields of a message get defaults, the others stay', () => {
  const least = { id: 'm_1', seq: 1, created_at: 5, hidden: true, sender: { id: 'u_ann' } };
  // Null and an empty list both mean that nobody reacted, so of these three only the heart with
  // its one user remains.
  const reactions = { '👍': null, '❤️': ['u_ann'], '🔥': [] };
  const broken = { text: null, reactions, reply_preview: 'x' };
  expect(completeMessage({ ...least, ...broken })).toEqual({
    ...least,
    kind: 'text',
    text: '',
    sender: { id: 'u_ann', name: '', title: '', role: 'member' },
    media: null,
    reply_to: null,
    reply_preview: null,
    reactions: { '❤️': ['u_ann'] },
    edited_at: null,
  });
});

test('only the parts of a message that would crash its rendering are removed', () => {
  const entity = { o: 0, l: 2, e: 'rocket' };
  const option = { id: 'o1', text: 'Yes', votes: 2 };
  const price = { symbol: 'XAUUSD', side: 'buy', status: 'open', sl: 1, sl_pct: 1, digits: 2 };
  // Lays bad fields over a good message. toEqual ignores keys that are undefined, so the
  // comparison below accepts fwd and signal either deleted or set to undefined. The damage is
  // limited differently per field: ents loses only its null entry, but a waveform with one bad
  // value becomes an empty list, and a signal whose entry is the text '2000' goes entirely.
  const read = (fields: object) => completeMessage({ ...aMessage(), ...fields });
  expect(
    read({
      ents: [null, entity],
      fwd: { chat: 'Runners' },
      media: { key: 'a.pdf', name: 7, size: '9', waveform: [1, null] },
      poll: { options: [null, option], my_votes: [], total: 2, closes_at: 'soon' },
      signal: { ...price, entry: '2000' },
    }),
  ).toEqual({
    ...aMessage(),
    ents: [entity],
    media: { key: 'a.pdf', waveform: [] },
    poll: { options: [option], my_votes: [], total: 2, closes_at: null },
  });
  // With a numeric entry and the remaining fields present, the same signal survives, and as the
  // same object.
  const signal = { ...price, entry: 2, tps: [3], tp_pcts: [50], rr: 1, note: '', status_note: '' };
  expect(read({ signal })?.signal).toBe(signal);
});

test('entries that aren’t records are left out', () => {
  // Being an object isn't enough: { seq: 1 } lacks too much to be a message and is left out like
  // null and the string.
  expect(completeMessages([null, 'text', { seq: 1 }, aMessage()])).toEqual([aMessage()]);
  expect(completeMessages({ error: 'none' })).toEqual([]);
});

test('one broken entry doesn’t remove the others from explore and from invitations', () => {
  // What a chat sent with nothing but its id becomes. The id is the one thing without a default,
  // so {} is dropped while { id: 'club' } stays.
  const club = { id: 'club', title: '', handle: null };
  expect(completeExplore({ chats: [null, {}, { id: 'club' }], users: 'none' })).toEqual({
    brands: [],
    featured: [],
    chats: [club],
    academies: [],
    users: [],
  });
  expect(completeExplore({}).brands).toEqual([]);
  // An invitation is worth keeping only with a chat; an absent inviter just gets empty names.
  expect(completeInvitations([null, { chat: null }, { chat: { id: 'club' } }])).toEqual([
    { chat: club, by: { name: '', username: '' } },
  ]);
});

test('a course renders with incomplete lessons', () => {
  const knots = { id: 'knots', title: 'Knots' };
  const video = { id: 'v_1', status: 'ready', renditions: ['720', null] };
  // The first lesson keeps its place although its video is unusable (5 becomes null), the null
  // entry disappears, and the third has its video and progress filled up with zeros.
  const lessons = [{ ...knots, video: 5 }, null, { ...knots, video, progress: { done: true } }];
  const known = { ...knots, section: '', about: '', poster_url: null };
  expect(completeCourse({ title: null, lessons } as never)).toEqual({
    title: '',
    about: '',
    open_questions: 0,
    lessons: [
      { ...known, video: null },
      {
        ...known,
        video: { ...video, progress: 0, duration: 0, size: 0, renditions: ['720'] },
        progress: { done: true, pos: 0, duration: 0 },
      },
    ],
  });
});

test('a support chat always has a peer and a parent, even if they are empty', () => {
  // Takes the title away as well, so the test covers the default of the chat itself besides those
  // inside support.
  const { title: _title, ...chat } = aChat({ id: 'sup_1' });
  const support = { status: 'open', closes_at: 9, role: 'student' };
  expect(completeChats([{ ...chat, support }])).toEqual([
    {
      ...chat,
      title: '',
      support: { ...support, parent: { id: '', title: '' }, peer: { name: '', avatar: null } },
    },
  ]);
});

test('a private request needs no sender or text, and a held one counts as pending', () => {
  // The empty message is dropped without rejecting the request around it.
  const request = { id: 'pr_1', status: 'held', created_at: 5, messages: [{}] };
  expect(completeRequest(request as never)).toEqual({
    ...request,
    status: 'pending',
    student: { id: '', name: '', avatar: null },
    parent_title: '',
    note: '',
    messages: [],
  });
});

test('an incomplete file doesn’t remove the others', () => {
  const file = { id: 'f_1', kind: 'image', url: 'a.png', size: 1, created_at: 5, seq: 1 };
  // Three grades of damage: no id, so the file is dropped; an id only, so the rest is filled in,
  // with the unusable original_until becoming null; and a complete file, which stays as it is.
  const files = [{}, { id: 'f_0', name: null, original_until: 'soon' }, file];
  expect(completeFilesPage({ files }).files).toEqual([
    {
      id: 'f_0',
      kind: 'file',
      url: '',
      name: null,
      size: 0,
      created_at: 0,
      seq: 0,
      original_until: null,
    },
    file,
  ]);
});

test('an empty result is an answer, but one with only unreadable entries is rejected', () => {
  expect(completeFilesPage({})).toEqual({ files: [], messages: [] });
  expect(() => completeFilesPage({ files: [{}, null] })).toThrow('bad_answer');
  // Bad academies are tolerated here because a chat could be read. In the next line nothing in the
  // whole answer is readable, so it throws.
  expect(completeExplore({ academies: [{}], chats: [{ id: 'club' }] }).academies).toEqual([]);
  expect(() => completeExplore({ academies: [{}], chats: [] })).toThrow('bad_answer');
});

// Each row holds the option ids, the votes and right answer as sent, and both as expected. With
// ids 0 and 1, the vote '1' becomes 1 and the right answer '0' becomes 0, which must not be
// mistaken for a missing one; null stays null.
test.each([
  ['numbers', [0, 1], ['1'], '0', [1], 0],
  ['texts', ['0', '1'], [1], 0, ['1'], '0'],
  ['names', ['a', 'b'], ['b'], null, ['b'], null],
])(
  'votes and the right answer get the type of the option ids: %s',
  (_, ids, votes, correct, own, right) => {
    const options = ids.map((id) => ({ id, text: 'Gold' }));
    const poll = { options, total: 1, my_votes: votes, correct, closes_at: null };
    expect(completeMessage({ ...aMessage(), poll })?.poll).toEqual({
      ...poll,
      my_votes: own,
      correct: right,
    });
  },
);
