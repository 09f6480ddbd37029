import { badAnswer } from '../api-error';
import type { MessageRecord } from '../records';
import { completeMessage, isRecord } from '../records/complete';

function confirmed(answer: unknown): Record<string, unknown> {
  if (!isRecord(answer)) throw badAnswer();
  return answer;
}

export function messageIn(answer: unknown): MessageRecord {
  const message = completeMessage(confirmed(answer).message);
  if (!message) throw badAnswer();
  return message;
}

/** A new message as the server has taken it. Another one in its place says nothing about it. */
export function acceptedIn(answer: unknown, id: string): MessageRecord {
  const message = messageIn(answer);
  if (message.id !== id) throw badAnswer();
  return message;
}
