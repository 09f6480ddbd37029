import type { MessageRecord } from '@/lib/records';
import { completeMessage } from '@/lib/records/complete';
import { badAnswer } from '../api-error';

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
