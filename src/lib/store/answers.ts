import type { MessageRecord } from '@/lib/records';
import { completeMessage } from '@/lib/records/complete';
import { ApiError } from '../api';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

/** A success that isn't the server's, as when a hotel's network answers with its own page: it confirms nothing. */
export const badAnswer = () => new ApiError(0, 'bad_answer');

export function confirmed(answer: unknown): Record<string, unknown> {
  if (!isRecord(answer)) throw badAnswer();
  return answer;
}

export function messageIn(answer: unknown): MessageRecord {
  const message = completeMessage(confirmed(answer).message);
  if (!message) throw badAnswer();
  return message;
}
