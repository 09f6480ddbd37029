import type { MessageRecord } from '@/lib/records';
import { ApiError } from '../api';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A success that isn't the server's, as when a hotel's network answers with its own page: it confirms nothing. */
export const badAnswer = () => new ApiError(0, 'bad_answer');

export function confirmed(answer: unknown): Record<string, unknown> {
  if (!isRecord(answer)) throw badAnswer();
  return answer;
}

export const messageIn = (answer: unknown): MessageRecord =>
  confirmed(confirmed(answer).message) as unknown as MessageRecord;
