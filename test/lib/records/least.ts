import type { AnswerOf, CallName } from '@/lib/records';
import { readAnswer } from '@/lib/records/answers';

/** Tests that the shortest answers that the types allow pass the check unchanged. */
export const allowsTheLeast = (answers: { [Name in CallName]?: AnswerOf<Name> }): void =>
  test.each(Object.entries(answers))(
    '%s may answer with the required fields only',
    (name, answer) => {
      expect(readAnswer(name as CallName, answer)).toEqual(answer);
    },
  );
