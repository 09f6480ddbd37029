/*
 * Replays actions of the user and the screen on a draft, then checks the text in the field and the
 * options it would be sent with. A draft holds the new message, perhaps an edit in front of it,
 * and refused or interrupted edits that wait their turn. Steps run in order over an empty draft
 * and carry the target along, since `aim` compares the old one with the new. Later tests take the
 * draft through its stored form and through a sending in another tab, where private texts follow
 * stricter rules than public ones.
 */
import {
  afterSending,
  aim,
  type Draft,
  emptyDraft,
  endedElsewhere,
  endEdit,
  endReply,
  giveBack,
  optionsOf,
  renewMessage,
  restored,
  type SendOptions,
  sentPrivately,
  setPrivate,
  storedForm,
  type Target,
  withFailed,
  withoutSecrets,
  withReturned,
  write,
  writingOn,
} from '@/ui/chat/composer/draft';
import { aMessage } from '../../records';

/**
 * The private messages lie in two threads, two of them in `u_ann`, to tell a move within a thread
 * from one that would show the text to somebody else.
 */
const open = aMessage({ id: 'open', seq: 1, text: 'open' });
const other = aMessage({ id: 'other', seq: 2, text: 'other' });
const toTeam = aMessage({ id: 'p1', text: 'p1', private: true, private_thread: 'u_ann' });
const alsoToTeam = aMessage({ id: 'p2', private: true, private_thread: 'u_ann' });
const toBob = aMessage({ id: 'p3', private: true, private_thread: 'u_bob' });

/** One action of the user or the screen. */
type Step = (now: { draft: Draft; target: Target }) => { draft: Draft; target: Target };
/**
 * For actions that change only the draft; the target passes through untouched.
 */
const step =
  (change: (draft: Draft) => Draft): Step =>
  ({ draft, target }) => ({ draft: change(draft), target });
const aimed =
  (next: Partial<Target>): Step =>
  ({ draft, target }) => {
    // Whatever `next` leaves out becomes null, so a new reply ends the edit, and an empty `next`
    // stands for the screen ending both.
    const after = { reply: null, editing: null, ...next };
    return { draft: aim(draft, target, after), target: after };
  };
/**
 * The present marks are handed back unchanged, because `write` replaces the text and its marks
 * together.
 */
const type = (text: string) =>
  step((draft) => write(draft, { text, marks: writingOn(draft).marks }));
const answer = (reply: Target['reply']) => aimed({ reply });
const change = (editing: Target['editing']) => aimed({ editing });
const lock = step((draft) => setPrivate(draft, true));
const unlock = step((draft) => setPrivate(draft, false));
const closeEdit = step(endEdit);
const closeReply = step(endReply);
/**
 * Keeps the id and the thread of the message, so the draft can match it with its edit, its reply
 * or a waiting edit.
 */
const gone = (message: typeof open) =>
  step((draft) => renewMessage(draft, { ...message, kind: 'deleted', text: '' }));
/**
 * The options are read at the moment of sending and only the text is replaced, so a case can send
 * "a" while the field already holds "ab".
 */
const sent = (text: string) => step((draft) => afterSending(draft, { ...optionsOf(draft), text }));

/**
 * The target is needed only between the steps; the tests look at the draft alone.
 */
const after = (steps: readonly Step[]): Draft =>
  steps.reduce<ReturnType<Step>>((now, next) => next(now), {
    draft: emptyDraft(),
    target: { reply: null, editing: null },
  }).draft;

// The deletion of an edited message turns a changed text into a new message: "b" alone stays "b",
// and behind an unsent "a" it becomes "a\nb". A private edit is dropped instead, since the new
// message would be public. The same rule empties the field when a private reply ends or gives way
// to a public one.
test.each<[string, Step[], string]>([
  ['starting a reply keeps the text', [type('a'), answer(open)], 'a'],
  ['switching to another reply keeps the text', [type('a'), answer(open), answer(other)], 'a'],
  ['ending a reply keeps the text', [type('a'), answer(open), closeReply], 'a'],
  ['an edit shows the message’s text', [type('a'), change(open)], 'open'],
  ['an unsent text returns after an edit', [type('a'), change(open), type('b'), closeEdit], 'a'],
  [
    'an unsent text returns after two edits',
    [type('a'), change(open), change(other), closeEdit],
    'a',
  ],
  [
    'an unsent text returns when the screen ends the edit',
    [type('a'), change(open), aimed({})],
    'a',
  ],
  ['an edited text moves into a reply', [change(open), type('b'), answer(other)], 'b'],
  [
    'an unsent text moves into a reply before an edited one',
    [type('a'), change(open), answer(other)],
    'a',
  ],
  ['an edited text stays when its message is deleted', [change(open), type('b'), gone(open)], 'b'],
  [
    'an edited text joins the unsent one when its message is deleted',
    [type('a'), change(open), type('b'), gone(open)],
    'a\nb',
  ],
  [
    'a private edit’s text is dropped when its message is deleted',
    [change(toTeam), type('b'), gone(toTeam)],
    '',
  ],
  [
    'the public text returns when privacy is switched off',
    [type('a'), lock, type('b'), unlock],
    'a',
  ],
  ['a private text is dropped when privacy is switched off', [lock, type('b'), unlock], ''],
  [
    'a private text is dropped when its private reply ends',
    [answer(toTeam), type('b'), closeReply],
    '',
  ],
  [
    'a private text doesn’t move into a public reply',
    [answer(toTeam), type('b'), answer(open)],
    '',
  ],
  [
    'a private edit’s text doesn’t move into a public reply',
    [change(toTeam), type('b'), answer(open)],
    '',
  ],
  [
    'a private text doesn’t move into another member’s thread',
    [answer(toTeam), type('b'), answer(toBob)],
    '',
  ],
  ['a private text stays within its thread', [answer(toTeam), type('b'), answer(alsoToTeam)], 'b'],
  [
    'a private reply returns after a public edit',
    [answer(toTeam), type('b'), change(open), closeEdit],
    'b',
  ],
  ['a sent text leaves the field', [type(' a '), sent('a')], ''],
  ['a text that was changed after sending stays', [type('a'), type('ab'), sent('a')], 'ab'],
  [
    'a public text that was sent privately doesn’t return',
    [type('a'), lock, sent('a'), lock, unlock],
    '',
  ],
])('%s', (_, steps, text) => {
  expect(writingOn(after(steps)).text).toBe(text);
});

// The empty sending stands for something sent without the text, so "b" remains. It keeps its lock
// or its private reply; a public reply ends with the sending although its text stays.
test('a private text stays private when something else is sent', () => {
  for (const privacy of [lock, answer(toTeam)]) {
    const { newMessage } = after([privacy, type('b'), sent('')]);
    expect([newMessage.writing.text, sentPrivately(newMessage)]).toEqual(['b', true]);
  }
  expect(sentPrivately(after([lock, sent('')]).newMessage)).toBe(false);
  expect(after([answer(open), type('b'), sent('')]).newMessage.reply).toBeNull();
});

// The older caption comes first, as in "a\nb". It is left out when joining would mix private and
// public text.
test.each<[string, Step[], Partial<SendOptions>, string]>([
  ['returns to the field', [type('a'), sent('a')], {}, 'a'],
  ['goes before newer text', [type('a'), sent('a'), type('b')], {}, 'a\nb'],
  ['doesn’t join a private text', [type('a'), sent('a'), lock, type('b')], {}, 'b'],
  ['doesn’t join a public text if it was private', [type('b')], { isPrivate: true }, 'b'],
])('the caption of a photo that can’t be sent %s', (_, steps, options, text) => {
  const given = giveBack(after(steps), { text: 'a', replyTo: null, isPrivate: false, ...options });
  expect(writingOn(given).text).toBe(text);
});

// Privacy comes back both with a private reply and alone, where only the flag tells of it.
test('a returned private text keeps its privacy and its reply', () => {
  const given = giveBack(emptyDraft(), { text: 'a', replyTo: toTeam, isPrivate: true });
  expect([given.newMessage.reply, sentPrivately(given.newMessage)]).toEqual([toTeam, true]);
  const alone = giveBack(emptyDraft(), { text: 'a', replyTo: null, isPrivate: true });
  expect(sentPrivately(alone.newMessage)).toBe(true);
});

// The field counts as free when nothing unsent is in it: "so open" waits while "a" is there and
// appears after "a" is sent. Opening an edit of the same message picks up the refused text, and
// closing it discards that text for good.
test('a refused edit returns when the field is free', () => {
  const draft = { text: 'so open', marks: writingOn(emptyDraft()).marks };
  const failed = step((now) => withFailed(now, { message: open, writing: draft }));
  expect(writingOn(after([failed])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed])).text).toBe('a');
  expect(writingOn(after([type('a'), failed, sent('a')])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed, change(open)])).text).toBe('so open');
  expect(writingOn(after([failed, closeEdit])).text).toBe('');
});

test('a photo picked while a refused edit returns stays private and doesn’t take the edit’s text', () => {
  const refused = step((now) => withReturned(now, { message: open, text: 'b' }));
  // `optionsOf` describes the new message even while an edit is waiting or shown, so a photo sent
  // now takes neither "b" nor the message it belonged to, and the lock still holds.
  expect(optionsOf(after([lock, refused]))).toEqual({ text: '', replyTo: null, isPrivate: true });
});

test('several refused edits return one by one, also after the app was closed', () => {
  const fail = (message: typeof open, text: string) =>
    step((now) => withReturned(now, { message, text }));
  // Passing through JSON shows that the stored form is plain data which survives being written out
  // and read back.
  const close = step((now) => restored(JSON.parse(JSON.stringify(storedForm(now)))));
  // Gives the text in the field after none, one and two further closings, which reveals the
  // waiting edits in their order.
  const texts = (steps: Step[]) =>
    [[], [closeEdit], [closeEdit, closeEdit]].map(
      (ends) => writingOn(after([...steps, ...ends])).text,
    );
  const third = aMessage({ id: 'third', seq: 3, text: 'third' });
  // The second refusal for `open` replaces its first and goes to the end, behind `other`. So
  // closing the edit of "c" brings "b", then "A", and the older "a" doesn't appear.
  const steps = [change(third), type('c'), fail(open, 'a'), fail(other, 'b'), fail(open, 'A')];
  expect(texts(steps)).toEqual(['c', 'b', 'A']);
  expect(texts([...steps, close])).toEqual(['c', 'b', 'A']);
  // A new message now.
  expect(texts([...steps, gone(open), closeEdit, closeEdit])).toEqual(['A', 'A', 'A']);
  // A returned edit steps back when the user edits another message and comes again after it.
  // Editing the same message uses it up, so closing leaves nothing behind.
  expect(texts([fail(open, 'a'), change(other), type('b')])).toEqual(['b', 'a', '']);
  expect(texts([fail(open, 'a'), change(open)])).toEqual(['a', '', '']);
});

// A changed edit is put aside when the field is needed for something else, and it returns once "a"
// is sent. An unchanged edit isn't kept, which is why the earlier case of two edits ends with "a".
test.each<[string, Step[]]>([
  ['to a reply while another text waits', [type('a'), change(open), type('b'), answer(other)]],
  ['to another edit', [type('a'), change(open), type('b'), change(other), closeEdit]],
  ['from a private edit to a public reply', [change(toTeam), type('b'), answer(open), type('a')]],
])('an edited text returns later when the user switches %s', (_, steps) => {
  expect(writingOn(after([...steps, sent('a')])).text).toBe('b');
});

// The edit was not changed, so its text "open" is not added to the unsent "a".
test('deleting a message ends its edit and shows it as deleted in a reply', () => {
  const edited = after([type('a'), change(open), gone(open)]);
  expect([edited.edit, writingOn(edited).text]).toEqual([null, 'a']);
  const refused = step((now) => withReturned(now, { message: open, text: 'b' }));
  // A refused edit of the same message may be waiting when the deletion arrives; the text of the
  // reply must stay "a" all the same.
  for (const meanwhile of [[], [refused]]) {
    const { newMessage } = after([answer(open), type('a'), ...meanwhile, gone(open)]);
    expect(newMessage).toMatchObject({ reply: { kind: 'deleted' }, writing: { text: 'a' } });
  }
});

// The last two columns are the field after the restart and what closing an edit then uncovers;
// without an edit both are the same. Unchanged edits and private texts are not restored, and a
// trailing space is kept, so that the user can type on.
test.each<[string, Step[], string, string]>([
  ['the unsent text', [type('a')], 'a', 'a'],
  ['the edited text, and the unsent one behind it', [type('a'), change(open), type('b')], 'b', 'a'],
  ['the space behind the last word', [type('a '), change(open), type('b ')], 'b ', 'a '],
  ['no unchanged edit', [type('a'), change(open)], 'a', 'a'],
  ['no private text', [lock, type('a')], '', ''],
  ['no private edit', [type('a'), change(toTeam), type('b')], 'a', 'a'],
])('after a restart the field has %s', (_, steps, inField, behind) => {
  const back = restored(JSON.parse(JSON.stringify(storedForm(after(steps)))));
  expect([writingOn(back).text, writingOn(endEdit(back)).text]).toEqual([inField, behind]);
});

test('a reply is still one after a restart, unless it was private', () => {
  const back = (steps: Step[]) => restored(storedForm(after(steps))).newMessage.reply;
  // There is no JSON in between here, so the comparison can ask for the very same record.
  expect(back([answer(open), type('a')])).toBe(open);
  expect(back([type('a'), answer(toTeam), type('b')])).toBeNull();
});

// A text leaves when it is a beginning of what was sent, with trailing space ignored: "ab " goes
// with "abc", "abcd" stays. A private "ab" stays too, although it matches.
test('a text sent in another tab leaves the field, unless it was continued here or is private', () => {
  const left = (steps: Step[]) => writingOn(endedElsewhere(after(steps), 'abc')).text;
  expect([[type('abc')], [type('ab ')], [type('abcd')], [lock, type('ab')]].map(left)).toEqual([
    '',
    '',
    'abcd',
    'ab',
  ]);
});

// What is public and waits behind a private text comes forward; where nothing waits, the field
// ends up empty.
test('withoutSecrets drops all private texts', () => {
  const texts = (steps: Step[]) => writingOn(withoutSecrets(after(steps))).text;
  expect(texts([type('a')])).toBe('a');
  expect(texts([type('a'), lock, type('b')])).toBe('a');
  expect(texts([answer(toTeam), type('b')])).toBe('');
  expect(texts([type('a'), change(toTeam)])).toBe('a');
});
