import type { AnswerOf, CallName } from '@/lib/records';
import { readAnswer } from '@/lib/records/answers';

/** The least that the server may answer: the types allow it, and it comes through the check as it is. */
export const allowsTheLeast = (answers: { [Name in CallName]?: AnswerOf<Name> }): void =>
  test.each(Object.entries(answers))('%s may answer no more than this', (name, answer) => {
    expect(readAnswer(name as CallName, answer)).toEqual(answer);
  });
