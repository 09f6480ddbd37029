/** The rules of a poll that is being written. */
import type { TextKey } from '@/i18n';
import { sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { posted } from '@/lib/posted';
import type { MessageRecord, PollInput } from '@/lib/records';

export const LONGEST_QUESTION = 300;
export const LONGEST_OPTION = 100;
export const LONGEST_EXPLANATION = 200;
/**
 * Limits the rows in the form and also the options with text that a poll needs.
 */
export const FEWEST_ROWS = 2;
export const MOST_ROWS = 12;

export interface OptionRow {
  /** Stays the same when other rows are added or removed. */
  id: number;
  text: string;
}

export interface PollForm {
  question: string;
  rows: readonly OptionRow[];
  anonymous: boolean;
  multiple: boolean;
  quiz: boolean;
  /** The id of the row with the right answer. */
  correct: number | null;
  /**
   * Kept when quiz mode is turned off, so that it is there again if the user goes back. inputOf
   * leaves it out meanwhile.
   */
  explanation: string;
  duration: PollInput['duration'];
}

export const EMPTY_POLL: PollForm = {
  question: '',
  rows: [
    { id: 1, text: '' },
    { id: 2, text: '' },
  ],
  anonymous: true,
  multiple: false,
  quiz: false,
  correct: null,
  explanation: '',
  duration: 0,
};

/**
 * In seconds. 0 stands for no end, which readsAs relies on when it compares a poll.
 */
export const DURATIONS = [
  [0, 'chat.invites.noExpirationId'],
  [300, 'chat.permissions.5MinutesId'],
  [3600, 'chat.info.1HourId'],
  [28_800, 'poll.8Hours'],
  [86_400, 'chat.info.1DayId'],
  [259_200, 'poll.3DaysNew'],
  [604_800, 'chat.info.1WeekId'],
] as const satisfies readonly (readonly [seconds: number, label: TextKey])[];

/**
 * One above the highest id in use, so ids are unique among the present rows: 1 and 3 give 4. There
 * must be at least one row, because Math.max of nothing is -Infinity.
 */
export const withRow = ({ rows }: PollForm): Pick<PollForm, 'rows'> => ({
  rows: [...rows, { id: Math.max(...rows.map(({ id }) => id)) + 1, text: '' }],
});

/**
 * The mark must go with its row, since the id can return: after row 3 of 3 is removed, the next
 * new row is 3 again and would be taken for the right answer.
 */
export const withoutRow = ({ rows, correct }: PollForm, id: number): Partial<PollForm> => ({
  rows: rows.filter((row) => row.id !== id),
  correct: correct === id ? null : correct,
});

/** A quiz has one right answer, so it can't have multiple choices. */
export const asQuiz = (quiz: boolean): Partial<PollForm> =>
  quiz ? { quiz, multiple: false } : { quiz };

/** The rows with text, trimmed. */
const filled = ({ rows }: PollForm): OptionRow[] =>
  rows.map(({ id, text }) => ({ id, text: text.trim() })).filter(({ text }) => text !== '');

/** The place of the right answer among the options; -1 when none of them is marked. */
const correctPlace = (form: PollForm): number =>
  filled(form).findIndex(({ id }) => id === form.correct);

/**
 * Expects trimmed texts, as filled gives them. "Yes" and "yes" count as different.
 */
const hasTwins = (options: readonly OptionRow[]): boolean =>
  new Set(options.map(({ text }) => text)).size < options.length;

/** A hint about a problem with the options that isn't obvious. */
export function hintOf(form: PollForm): TextKey | null {
  const options = filled(form);
  if (hasTwins(options)) return 'poll.twoOptionsAreIdenticalNew';
  // A marked row without text counts as no answer, because filled drops it. The hint waits until
  // two options have text, so it doesn't appear on an empty form.
  const lacksAnswer = form.quiz && correctPlace(form) < 0;
  return lacksAnswer && options.length >= FEWEST_ROWS
    ? 'poll.tapTheCircleNextToTheCorrectNew'
    : null;
}

/**
 * Lengths are counted after trimming, so a question of one letter and a space isn't enough.
 */
export const isReady = (form: PollForm): boolean =>
  form.question.trim().length >= 2 && filled(form).length >= FEWEST_ROWS && hintOf(form) === null;

/**
 * The answer is sent as its place among the options with text. For the rows "A", "" and "B" with
 * "B" marked, the options are A and B and correct is 1, not 2. An ordinary poll has no such field.
 */
export const inputOf = (form: PollForm): PollInput => ({
  question: form.question.trim(),
  options: filled(form).map(({ text }) => text),
  anonymous: form.anonymous,
  multiple: form.multiple && !form.quiz,
  quiz: form.quiz,
  ...(form.quiz && { correct: correctPlace(form) }),
  explanation: form.quiz ? form.explanation.trim() : '',
  duration: form.duration,
});

/**
 * Tells whether a message is the poll that was sent. The order of the options counts. For the end
 * only its presence is compared, because the message holds a time and the input a duration.
 */
const readsAs = ({ text, poll }: MessageRecord, sent: PollInput): boolean =>
  !!poll &&
  sameText(text, sent.question) &&
  poll.options.length === sent.options.length &&
  poll.options.every((option, i) => sameText(option.text, sent.options[i])) &&
  poll.multiple === sent.multiple &&
  poll.quiz === sent.quiz &&
  poll.anonymous === sent.anonymous &&
  !!poll.closes_at === sent.duration > 0;

/**
 * Passes readsAs along, so that the poll can be recognised among the chat's messages by its
 * content.
 */
export const postPoll = (chatId: string, poll: PollInput) =>
  once(
    'POST /chats/:id/polls',
    { id: chatId, body: poll },
    posted('poll', chatId, (message, { body }) => readsAs(message, body)),
  );
