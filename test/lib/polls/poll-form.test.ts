/*
 * Checks the rules of the form for writing a poll: which hint it shows, when it can be sent and
 * what is sent. The changes come as partial forms, which the tests spread over the old form before
 * passing it on. The right answer is kept as a row's id and becomes a place only in the input that
 * is sent.
 */
import {
  asQuiz,
  EMPTY_POLL,
  hintOf,
  inputOf,
  isReady,
  type PollForm,
  withoutRow,
  withRow,
} from '@/ui/polls/poll-form';

/** A form with these options, numbered from 1. */
const form = (options: string[], more: Partial<PollForm> = {}): PollForm => ({
  ...EMPTY_POLL,
  question: 'What next?',
  rows: options.map((text, i) => ({ id: i + 1, text })),
  ...more,
});

const IDENTICAL = 'poll.twoOptionsAreIdenticalNew';
const UNMARKED = 'poll.tapTheCircleNextToTheCorrectNew';

// Options are compared trimmed but with their case, so 'A' equals 'A  ' while 'Yes' and 'yes'
// differ. A missing answer brings its hint only once two options are filled in.
test.each<[string, PollForm, string | null, boolean]>([
  ['an empty form', EMPTY_POLL, null, false],
  ['two options', form(['Yes', 'yes']), null, true],
  ['a question of one letter', form(['Yes', 'No'], { question: ' a ' }), null, false],
  ['one option', form(['Yes', ' ']), null, false],
  ['two equal options', form(['A', 'B', 'A  ']), IDENTICAL, false],
  ['a quiz without an answer', form(['A', 'B'], { quiz: true }), UNMARKED, false],
  ['a quiz that has just begun', form(['A', ''], { quiz: true }), null, false],
  [
    'a quiz whose right answer is empty',
    form(['A', 'B', ' '], { quiz: true, correct: 3 }),
    UNMARKED,
    false,
  ],
  ['a quiz', form(['A', 'B'], { quiz: true, correct: 2 }), null, true],
])('the hint and readiness of %s', (_, written, hint, ready) => {
  expect([hintOf(written), isReady(written)]).toEqual([hint, ready]);
});

test('a poll is sent without empty options, and with the right answer’s place among the others', () => {
  const written = form([' Red ', '', 'Blue'], {
    question: ' Which? ',
    multiple: true,
    correct: 3,
    explanation: ' Sky ',
    duration: 300,
  });
  const poll = {
    question: 'Which?',
    options: ['Red', 'Blue'],
    anonymous: true,
    multiple: true,
    quiz: false,
    explanation: '',
    duration: 300,
  };
  expect(inputOf(written)).toEqual(poll);
  // Row id 3 becomes place 1, counted from 0, because the empty second row is left out. Turning
  // the quiz on also switches off multiple choice, and the explanation, withheld from a plain
  // poll, is now sent.
  expect(inputOf({ ...written, ...asQuiz(true) })).toEqual({
    ...poll,
    multiple: false,
    quiz: true,
    correct: 1,
    explanation: 'Sky',
  });
});

test('the right answer stays marked when another option is removed', () => {
  const four = form(['A', 'B', 'C', 'D'], { quiz: true, correct: 4 });
  const three = { ...four, ...withoutRow(four, 2) };
  expect(inputOf(three)).toMatchObject({ options: ['A', 'C', 'D'], correct: 2 });
  expect(withoutRow(three, 4).correct).toBeNull();
  // The new row gets 5, one above the highest id. Numbering by the count of rows would give 4 a
  // second time, and the right answer is found by id.
  expect({ ...three, ...withRow(three) }.rows.map(({ id }) => id)).toEqual([1, 3, 4, 5]);
});
