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

const open = aMessage({ id: 'open', seq: 1, text: 'open' });
const other = aMessage({ id: 'other', seq: 2, text: 'other' });
const toTeam = aMessage({ id: 'p1', text: 'p1', private: true, private_thread: 'u_ann' });
const alsoToTeam = aMessage({ id: 'p2', private: true, private_thread: 'u_ann' });
const toBob = aMessage({ id: 'p3', private: true, private_thread: 'u_bob' });

/** What a user and the screen do, one after the other. */
type Step = (now: { draft: Draft; target: Target }) => { draft: Draft; target: Target };
const step =
  (change: (draft: Draft) => Draft): Step =>
  ({ draft, target }) => ({ draft: change(draft), target });
const aimed =
  (next: Partial<Target>): Step =>
  ({ draft, target }) => {
    const after = { reply: null, editing: null, ...next };
    return { draft: aim(draft, target, after), target: after };
  };
const type = (text: string) =>
  step((draft) => write(draft, { text, marks: writingOn(draft).marks }));
const answer = (reply: Target['reply']) => aimed({ reply });
const change = (editing: Target['editing']) => aimed({ editing });
const lock = step((draft) => setPrivate(draft, true));
const unlock = step((draft) => setPrivate(draft, false));
const closeEdit = step(endEdit);
const closeReply = step(endReply);
const gone = (message: typeof open) =>
  step((draft) => renewMessage(draft, { ...message, kind: 'deleted', text: '' }));
const sent = (text: string) => step((draft) => afterSending(draft, { ...optionsOf(draft), text }));

const after = (steps: readonly Step[]): Draft =>
  steps.reduce<ReturnType<Step>>((now, next) => next(now), {
    draft: emptyDraft(),
    target: { reply: null, editing: null },
  }).draft;

test.each<[string, Step[], string]>([
  ['an answer goes on with the text', [type('a'), answer(open)], 'a'],
  ['so does another one', [type('a'), answer(open), answer(other)], 'a'],
  ['and no answer at all', [type('a'), answer(open), closeReply], 'a'],
  ['an edit brings its own text', [type('a'), change(open)], 'open'],
  ['half a text waits behind an edit', [type('a'), change(open), type('b'), closeEdit], 'a'],
  ['behind two as well', [type('a'), change(open), change(other), closeEdit], 'a'],
  ['the screen may end the edit too', [type('a'), change(open), aimed({})], 'a'],
  ['an edited text can become an answer', [change(open), type('b'), answer(other)], 'b'],
  ['unless another one waits', [type('a'), change(open), answer(other)], 'a'],
  ['new words outlive the message that they were for', [change(open), type('b'), gone(open)], 'b'],
  ['beside half a text', [type('a'), change(open), type('b'), gone(open)], 'a\nb'],
  ['but not when they were private', [change(toTeam), type('b'), gone(toTeam)], ''],
  ['what was public comes back with the lock’s end', [type('a'), lock, type('b'), unlock], 'a'],
  ['nothing private becomes public', [lock, type('b'), unlock], ''],
  ['nor with the end of a private answer', [answer(toTeam), type('b'), closeReply], ''],
  ['nor with a public one', [answer(toTeam), type('b'), answer(open)], ''],
  ['nor by way of an edit', [change(toTeam), type('b'), answer(open)], ''],
  ['nor does it reach somebody else’s thread', [answer(toTeam), type('b'), answer(toBob)], ''],
  ['one’s own thread stays one', [answer(toTeam), type('b'), answer(alsoToTeam)], 'b'],
  [
    'a private answer waits behind a public edit',
    [answer(toTeam), type('b'), change(open), closeEdit],
    'b',
  ],
  ['what was sent is gone', [type(' a '), sent('a')], ''],
  ['what was changed since is not', [type('a'), type('ab'), sent('a')], 'ab'],
  [
    'what was public before a private message isn’t sent twice',
    [type('a'), lock, sent('a'), lock, unlock],
    '',
  ],
])('%s', (_, steps, text) => {
  expect(writingOn(after(steps)).text).toBe(text);
});

test('a private text that stays when something else was sent stays private', () => {
  for (const privacy of [lock, answer(toTeam)]) {
    const { newMessage } = after([privacy, type('b'), sent('')]);
    expect([newMessage.writing.text, sentPrivately(newMessage)]).toEqual(['b', true]);
  }
  expect(sentPrivately(after([lock, sent('')]).newMessage)).toBe(false);
  expect(after([answer(open), type('b'), sent('')]).newMessage.reply).toBeNull();
});

test.each<[string, Step[], Partial<SendOptions>, string]>([
  ['it comes back', [type('a'), sent('a')], {}, 'a'],
  ['before what was written since', [type('a'), sent('a'), type('b')], {}, 'a\nb'],
  ['but joins no private text', [type('a'), sent('a'), lock, type('b')], {}, 'b'],
  ['and no public one from a private text', [type('b')], { isPrivate: true }, 'b'],
])('the text of a photo that can’t be sent: %s', (_, steps, options, text) => {
  const given = giveBack(after(steps), { text: 'a', replyTo: null, isPrivate: false, ...options });
  expect(writingOn(given).text).toBe(text);
});

test('a private text that comes back is private, and answers what it answered', () => {
  const given = giveBack(emptyDraft(), { text: 'a', replyTo: toTeam, isPrivate: true });
  expect([given.newMessage.reply, sentPrivately(given.newMessage)]).toEqual([toTeam, true]);
  const alone = giveBack(emptyDraft(), { text: 'a', replyTo: null, isPrivate: true });
  expect(sentPrivately(alone.newMessage)).toBe(true);
});

test('an edit that the server refused waits until the field is free', () => {
  const draft = { text: 'so open', marks: writingOn(emptyDraft()).marks };
  const failed = step((now) => withFailed(now, { message: open, writing: draft }));
  expect(writingOn(after([failed])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed])).text).toBe('a');
  expect(writingOn(after([type('a'), failed, sent('a')])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed, change(open)])).text).toBe('so open');
  expect(writingOn(after([failed, closeEdit])).text).toBe('');
});

test('a photo that is being chosen when a refused edit comes back stays private, without the words of the edit', () => {
  const refused = step((now) => withReturned(now, { message: open, text: 'b' }));
  expect(optionsOf(after([lock, refused]))).toEqual({ text: '', replyTo: null, isPrivate: true });
});

test('of several refused edits none is lost, whatever else is being written, and however often the app is closed', () => {
  const fail = (message: typeof open, text: string) =>
    step((now) => withReturned(now, { message, text }));
  const close = step((now) => restored(JSON.parse(JSON.stringify(storedForm(now)))));
  const texts = (steps: Step[]) =>
    [[], [closeEdit], [closeEdit, closeEdit]].map(
      (ends) => writingOn(after([...steps, ...ends])).text,
    );
  const third = aMessage({ id: 'third', seq: 3, text: 'third' });
  const steps = [change(third), type('c'), fail(open, 'a'), fail(other, 'b'), fail(open, 'A')];
  expect(texts(steps)).toEqual(['c', 'b', 'A']);
  expect(texts([...steps, close])).toEqual(['c', 'b', 'A']);
  expect(texts([...steps, gone(open), closeEdit, closeEdit])).toEqual(['A', 'A', 'A']); // of its own now
  expect(texts([fail(open, 'a'), change(other), type('b')])).toEqual(['b', 'a', '']);
  expect(texts([fail(open, 'a'), change(open)])).toEqual(['a', '', '']);
});

test.each<[string, Step[]]>([
  ['to an answer while another text waits', [type('a'), change(open), type('b'), answer(other)]],
  ['to another edit', [type('a'), change(open), type('b'), change(other), closeEdit]],
  ['from a private edit to a public answer', [change(toTeam), type('b'), answer(open), type('a')]],
])('new words of an edit wait when one goes over %s', (_, steps) => {
  expect(writingOn(after([...steps, sent('a')])).text).toBe('b');
});

test('a message deleted while one edits it ends the edit; an answer knows of it', () => {
  const edited = after([type('a'), change(open), gone(open)]);
  expect([edited.edit, writingOn(edited).text]).toEqual([null, 'a']);
  const refused = step((now) => withReturned(now, { message: open, text: 'b' }));
  for (const meanwhile of [[], [refused]]) {
    const { newMessage } = after([answer(open), type('a'), ...meanwhile, gone(open)]);
    expect(newMessage).toMatchObject({ reply: { kind: 'deleted' }, writing: { text: 'a' } });
  }
});

test.each<[string, Step[], string, string]>([
  ['half a text', [type('a')], 'a', 'a'],
  [
    'new words for a message, and what waits behind them',
    [type('a'), change(open), type('b')],
    'b',
    'a',
  ],
  ['the space behind the last word', [type('a '), change(open), type('b ')], 'b ', 'a '],
  ['no edit that changes nothing', [type('a'), change(open)], 'a', 'a'],
  ['nothing private', [lock, type('a')], '', ''],
  ['no private edit', [type('a'), change(toTeam), type('b')], 'a', 'a'],
])('the app closes, and the field still has %s', (_, steps, inField, behind) => {
  const back = restored(JSON.parse(JSON.stringify(storedForm(after(steps)))));
  expect([writingOn(back).text, writingOn(endEdit(back)).text]).toEqual([inField, behind]);
});

test('half an answer is still one after the app was closed, unless it was private', () => {
  const back = (steps: Step[]) => restored(storedForm(after(steps))).newMessage.reply;
  expect(back([answer(open), type('a')])).toBe(open);
  expect(back([type('a'), answer(toTeam), type('b')])).toBeNull();
});

test('what was sent in another tab leaves the field, unless one has written on here or it is private', () => {
  const left = (steps: Step[]) => writingOn(endedElsewhere(after(steps), 'abc')).text;
  expect([[type('abc')], [type('ab ')], [type('abcd')], [lock, type('ab')]].map(left)).toEqual([
    '',
    '',
    'abcd',
    'ab',
  ]);
});

test('for other readers nothing private stays', () => {
  const texts = (steps: Step[]) => writingOn(withoutSecrets(after(steps))).text;
  expect(texts([type('a')])).toBe('a');
  expect(texts([type('a'), lock, type('b')])).toBe('a');
  expect(texts([answer(toTeam), type('b')])).toBe('');
  expect(texts([type('a'), change(toTeam)])).toBe('a');
});
