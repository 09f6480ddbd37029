import { getToken } from '../../api';
import { ask } from '../../ask';
import { liveEvents } from '../live/live-events';
import { state } from '../state';
import { revision } from '../window/history-revision';
import { forgetDeniedChat, patchChat } from './chats';
import { fetchMoment, mergeFetchedChat, withOff } from './fetched-chat';

/**
 * Brings one chat's record up to date; true when it was. A record without a role is taken over only where
 * `endsMembership` says that the server meant it.
 */
export async function refetchChat(chatId: string, endsMembership = false): Promise<boolean> {
  const token = getToken();
  const epoch = revision(chatId);
  const moment = fetchMoment();
  try {
    const answer = await ask('GET /chats/:id', { id: chatId });
    const chat = answer?.chat;
    if (getToken() !== token || !chat || !(chat.role || endsMembership)) return false;
    liveEvents.flush();
    if (revision(chatId) !== epoch) return false;
    patchChat(chatId, mergeFetchedChat(withOff(chat), state().chats[chatId], moment));
    return true;
  } catch (error) {
    if (getToken() === token) forgetDeniedChat(chatId, error);
    return false;
  }
}
