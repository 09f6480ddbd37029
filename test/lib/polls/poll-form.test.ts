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

/** A form with these options, of which the marked one (from 1) is the right answer. */
const form = (options: string[], more: Partial<PollForm> = {}): PollForm => ({
  ...EMPTY_POLL,
  question: 'What next?',
  rows: options.map((text, i) => ({ id: i + 1, text })),
  ...more,
});

const IDENTICAL = 'poll.twoOptionsAreIdenticalNew';
const UNMARKED = 'poll.tapTheCircleNextToTheCorrectNew';

test.each<[string, PollForm, string | null, boolean]>([
  ['an empty form', EMPTY_POLL, null, false],
  ['two options', form(['Yes', 'yes']), null, true],
  ['a question of one letter', form(['Yes', 'No'], { question: ' a ' }), null, false],
  ['one option', form(['Yes', ' ']), null, false],
  ['twins', form(['A', 'B', 'A  ']), IDENTICAL, false],
  ['a quiz without an answer', form(['A', 'B'], { quiz: true }), UNMARKED, false],
  ['a quiz that has just begun', form(['A', ''], { quiz: true }), null, false],
  ['an empty answer', form(['A', 'B', ' '], { quiz: true, correct: 3 }), UNMARKED, false],
  ['a quiz', form(['A', 'B'], { quiz: true, correct: 2 }), null, true],
])('%s', (_, written, hint, ready) => {
  expect([hintOf(written), isReady(written)]).toEqual([hint, ready]);
});

test('the server gets what counts, and the place of the right answer among it', () => {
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
  expect(inputOf({ ...written, ...asQuiz(true) })).toEqual({
    ...poll,
    multiple: false,
    quiz: true,
    correct: 1,
    explanation: 'Sky',
  });
});

test('the mark stays with its row', () => {
  const four = form(['A', 'B', 'C', 'D'], { quiz: true, correct: 4 });
  const three = { ...four, ...withoutRow(four, 2) };
  expect(inputOf(three)).toMatchObject({ options: ['A', 'C', 'D'], correct: 2 });
  expect(withoutRow(three, 4).correct).toBeNull();
  expect({ ...three, ...withRow(three) }.rows.map(({ id }) => id)).toEqual([1, 3, 4, 5]);
});
