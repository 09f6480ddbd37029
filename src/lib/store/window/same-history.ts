import { getToken } from '../../api';
import { revision } from './history-revision';

/** To be made before a wait and asked after it: whether session and chat history are still the same. */
export function sameHistory(chatId: string): () => boolean {
  const token = getToken();
  const epoch = revision(chatId);
  return () => token !== null && getToken() === token && revision(chatId) === epoch;
}
