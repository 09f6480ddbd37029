import { getToken } from '../../api';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { revision } from './history-revision';

type WindowRequest = object;

/** Answers whether the result is still wanted. */
export type Check = () => boolean;

const requests = sessionMap<string, WindowRequest>();

/** Every load of a whole window makes one, and so outdates all earlier loads and pages of the chat. */
export function makeWindowRequest(chatId: string): Check {
  requests.set(chatId, {});
  return followWindowRequest(chatId);
}

/** For work inside the present window: it ends when another window is asked for. */
export function followWindowRequest(chatId: string): Check {
  const token = getToken();
  const epoch = revision(chatId);
  const request = requests.get(chatId);
  return () =>
    token !== null &&
    getToken() === token &&
    revision(chatId) === epoch &&
    state().openChatId === chatId &&
    !!state().chats[chatId]?.role &&
    requests.get(chatId) === request;
}

export const currentWindowRequest = (chatId: string): WindowRequest | undefined =>
  requests.get(chatId);

export const endWindowRequests = (chatId: string): void => {
  requests.delete(chatId);
};
