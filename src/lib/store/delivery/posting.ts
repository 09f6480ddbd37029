import { ask } from '../../ask';
import type { Calls, MessageRecord } from '../../records';
import { acceptedIn } from '../answers';
import { sessionMap, sessionSet } from '../session/session-memory';

/** Messages written in this run and never posted, so the server can't have them. */
const neverPosted = sessionSet<string>();

/** Calls under way, by message. */
const posts = sessionMap<string, Promise<unknown>>();

export const notePostable = (id: string): void => void neverPosted.add(id);

export const mayHaveArrived = (id: string): boolean => !neverPosted.has(id);

/** Settles when no call with this message is under way; never fails. */
export const untilPosted = async (id: string): Promise<unknown> =>
  posts.get(id)?.catch(() => undefined);

/** Posts a message. The server recognises a repeated one by its id. */
export async function postMessage(
  chatId: string,
  body: Calls['POST /chats/:id/messages']['body'],
): Promise<MessageRecord> {
  const { id } = body;
  neverPosted.delete(id);
  const post = ask('POST /chats/:id/messages', { id: chatId, body });
  posts.set(id, post);
  try {
    return acceptedIn(await post, id);
  } finally {
    posts.delete(id);
  }
}
