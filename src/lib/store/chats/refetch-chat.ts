import { getToken } from '../../api';
import { ask } from '../../ask';
import { liveEvents } from '../live/live-events';
import { state } from '../state';
import { revision } from '../window/history-revision';
import { forgetDeniedChat, patchChat } from './chats';
import { fetchMoment, mergeFetchedChat, withOff } from './fetched-chat';

/**
 * Fetches one chat's record; returns whether it was accepted. A record without a role is accepted
 * only with `endsMembership`, after the server announced a change.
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
