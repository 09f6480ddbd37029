/*
 * Replays what a user and the screen do to a desk and checks which text ends up in the field. Each
 * case folds a list of steps over an empty desk; a step passes on the desk and the current target,
 * because `aim` needs the target before and after a change. The cases keep two promises: an unsent
 * text survives replies and edits, and a private text doesn't slip into a public message or
 * another member's thread.
 */
import {
  afterSending,
  aim,
  type Desk,
  emptyDesk,
  endEdit,
  endReply,
  type Envelope,
  giveBack,
  isPrivateLetter,
  renewMessage,
  setPrivate,
  type Target,
  withFailed,
  withoutSecrets,
  write,
  writingOn,
} from '@/ui/chat/composer/desk';
import { aMessage } from '../../records';

/**
 * Two private messages share the thread `u_ann` and one belongs to `u_bob`, so that a text can
 * move within a thread as well as across threads.
 */
const open = aMessage({ id: 'open', seq: 1, text: 'open' });
const other = aMessage({ id: 'other', seq: 2, text: 'other' });
const toTeam = aMessage({ id: 'p1', text: 'p1', private: true, private_thread: 'u_ann' });
const alsoToTeam = aMessage({ id: 'p2', private: true, private_thread: 'u_ann' });
const toBob = aMessage({ id: 'p3', private: true, private_thread: 'u_bob' });

/** What a user and the screen do, one after the other. */
type Step = (now: { desk: Desk; target: Target }) => { desk: Desk; target: Target };
/**
 * Lifts a change of the desk into a step and leaves the target as it is.
 */
const step =
  (change: (desk: Desk) => Desk): Step =>
  ({ desk, target }) => ({ desk: change(desk), target });
const aimed =
  (next: Partial<Target>): Step =>
  ({ desk, target }) => {
    // Both fields are cleared before `next` applies, so aiming at a reply also ends an edit, and
    // `aimed({})` aims at nothing.
    const after = { reply: null, editing: null, ...next };
    return { desk: aim(desk, target, after), target: after };
  };
/**
 * `write` takes the whole writing, so the current `draft` is passed along and only the text
 * changes.
 */
const type = (text: string) => step((desk) => write(desk, { text, draft: writingOn(desk).draft }));
const answer = (reply: Target['reply']) => aimed({ reply });
const change = (editing: Target['editing']) => aimed({ editing });
const lock = step((desk) => setPrivate(desk, true));
const unlock = step((desk) => setPrivate(desk, false));
/**
 * Closing works on the desk alone; the step's target still names the message until the next aim.
 */
const closeEdit = step(endEdit);
const closeReply = step(endReply);
/**
 * The reply and the privacy come from the letter as it stands, but the text comes from the case.
 * That lets a case send something other than what the field holds, as when the user typed on in
 * the meantime.
 */
const sent = (text: string) =>
  step((desk) => {
    const { letter } = desk;
    return afterSending(desk, {
      text,
      replyTo: letter.reply,
      isPrivate: isPrivateLetter(letter),
    });
  });

const after = (steps: readonly Step[]): Desk =>
  steps.reduce<ReturnType<Step>>((now, next) => next(now), {
    desk: emptyDesk(),
    target: { reply: null, editing: null },
  }).desk;

// For example, typing "a", editing `open`, typing "b" and closing the edit gives "a" again: the
// edit had its own text and the letter waited behind it. Without a waiting letter, an edited "b"
// moves into the next public answer instead.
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
  // `writingOn` gives the text of the edit while there is one, otherwise that of the letter.
  expect(writingOn(after(steps)).text).toBe(text);
});

// Sending an empty text leaves "b" in the field, and its privacy must stay with it, or the next
// sending would publish it. Once nothing is left in the field, the lock opens.
test('a private text that stays when something else was sent stays private', () => {
  for (const privacy of [lock, answer(toTeam)]) {
    const { letter } = after([privacy, type('b'), sent('')]);
    expect([letter.writing.text, isPrivateLetter(letter)]).toEqual(['b', true]);
  }
  expect(isPrivateLetter(after([lock, sent('')]).letter)).toBe(false);
  expect(after([answer(open), type('b'), sent('')]).letter.reply).toBeNull();
});

// A returned text goes before newer text, joined by a line break. When one of the two is private
// and the other public they are not joined, and the field keeps what it has.
test.each<[string, Step[], Partial<Envelope>, string]>([
  ['it comes back', [type('a'), sent('a')], {}, 'a'],
  ['before what was written since', [type('a'), sent('a'), type('b')], {}, 'a\nb'],
  ['but joins no private text', [type('a'), sent('a'), lock, type('b')], {}, 'b'],
  ['and no public one from a private text', [type('b')], { isPrivate: true }, 'b'],
])('the text of a photo that can’t be sent: %s', (_, steps, envelope, text) => {
  const given = giveBack(after(steps), { text: 'a', replyTo: null, isPrivate: false, ...envelope });
  expect(writingOn(given).text).toBe(text);
});

test('a private text that comes back is private, and answers what it answered', () => {
  const given = giveBack(emptyDesk(), { text: 'a', replyTo: toTeam, isPrivate: true });
  expect([given.letter.reply, isPrivateLetter(given.letter)]).toEqual([toTeam, true]);
  // Without a reply nothing else marks this text as private, so the flag of the envelope has to
  // carry over by itself.
  const alone = giveBack(emptyDesk(), { text: 'a', replyTo: null, isPrivate: true });
  expect(isPrivateLetter(alone.letter)).toBe(true);
});

// A refused edit shows at once in an empty field but waits behind "a" until that is sent. Editing
// the same message again brings the refused text, not the stored one, and closing that edit gives
// it up.
test('an edit that the server refused waits until the field is free', () => {
  const desk = { text: 'so open', draft: writingOn(emptyDesk()).draft };
  const failed = step((now) => withFailed(now, { message: open, writing: desk }));
  expect(writingOn(after([failed])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed])).text).toBe('a');
  expect(writingOn(after([type('a'), failed, sent('a')])).text).toBe('so open');
  expect(writingOn(after([type('a'), failed, change(open)])).text).toBe('so open');
  expect(writingOn(after([failed, closeEdit])).text).toBe('');
});

// The deleted version keeps the message's id, by which the desk can recognise it. An edit of it
// ends and the waiting "a" returns, while an answer keeps both its text and its reply, now shown
// as deleted.
test('a message deleted while one edits it ends the edit; an answer knows of it', () => {
  const gone = (message: typeof open) =>
    step((desk) => renewMessage(desk, { ...message, kind: 'deleted', text: '' }));
  const edited = after([type('a'), change(open), gone(open)]);
  expect([edited.edit, writingOn(edited).text]).toEqual([null, 'a']);
  const answered = after([answer(open), type('a'), gone(open)]);
  expect(answered.letter).toMatchObject({ reply: { kind: 'deleted' }, writing: { text: 'a' } });
});

// Dropping a private text uncovers the public one behind it: "a" returns from under a locked "b"
// or a private edit. With nothing public behind, the field is empty.
test('for other readers nothing private stays', () => {
  const texts = (steps: Step[]) => writingOn(withoutSecrets(after(steps))).text;
  expect(texts([type('a')])).toBe('a');
  expect(texts([type('a'), lock, type('b')])).toBe('a');
  expect(texts([answer(toTeam), type('b')])).toBe('');
  expect(texts([type('a'), change(toTeam)])).toBe('a');
});
