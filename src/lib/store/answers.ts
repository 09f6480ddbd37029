import { badAnswer } from '../api-error';
import type { MessageRecord } from '../records';
import { completeMessage } from '../records/complete';

const isRecord = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null && !Array.isArray(value);

export function confirmed(answer: unknown): Record<string, unknown> {
  if (!isRecord(answer)) throw badAnswer();
  return answer;
}

export function messageIn(answer: unknown): MessageRecord {
  const message = completeMessage(confirmed(answer).message);
  if (!message) throw badAnswer();
  return message;
}
