import { getToken } from '../../api';
import { revision } from './history-revision';

/**
 * Create it before an `await` and call it afterwards: tells whether session and chat history are
 * unchanged.
 */
export function sameHistory(chatId: string): () => boolean {
  const token = getToken();
  const epoch = revision(chatId);
  return () => token !== null && getToken() === token && revision(chatId) === epoch;
}
