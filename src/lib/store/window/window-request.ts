import { getToken } from '../../api';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { revision } from './history-revision';

type WindowRequest = object;

/** Returns whether the result is still wanted. */
export type Check = () => boolean;

const requests = sessionMap<string, WindowRequest>();

/** Called for each load of a whole window: outdates all earlier loads and pages of the chat. */
export function makeWindowRequest(chatId: string): Check {
  requests.set(chatId, {});
  return followWindowRequest(chatId);
}

/** For work inside the current window: the check fails once another window is requested. */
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
