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

/** The server's copy of a new message. Throws if the answer holds another message. */
export function acceptedIn(answer: unknown, id: string): MessageRecord {
  const message = messageIn(answer);
  if (message.id !== id) throw badAnswer();
  return message;
}
