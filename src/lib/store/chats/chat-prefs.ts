import { getToken } from '../../api';
import { isRefusal } from '../../api-error';
import { carryOut } from '../../carry-out';
import { type ChatPrefPatch, currentMutePatch } from '../../mute';
import { unclear } from '../../until-heard';
import { connectChat, disconnectChat, hasChatSocket } from '../live/chat-socket';
import { sessionMap } from '../session/session-memory';
import { state } from '../state';
import { forgetDeniedChat, patchChat } from './chats';
import { beginPrefChange } from './pref-changes';
import { sync } from './sync';

/** The last change of each chat: one that is sent again after a lost answer must not undo those that follow. */
const latest = sessionMap<string, Promise<unknown>>();

/** Changes the user's own settings of a chat: shown at once, undone when the server refuses. */
export async function setChatPref(chatId: string, patch: ChatPrefPatch): Promise<void> {
  const token = getToken();
  const isHeld = !!state().chats[chatId];
  const local = currentMutePatch(patch);
  const change = beginPrefChange(chatId, local);
  patchChat(chatId, local);
  const send = () => {
    if (getToken() !== token) throw unclear();
    return carryOut('PATCH /chats/:id/me', { id: chatId, body: patch });
  };
  const earlier = latest.get(chatId);
  const answer = earlier ? earlier.then(send, send) : send();
  latest.set(chatId, answer);
  try {
    await answer;
    change.confirm();
  } catch (error) {
    if (getToken() === token) {
      if (isHeld) patchChat(chatId, change.before());
      forgetDeniedChat(chatId, error);
    }
    change.end();
    // Without an answer it may have been done all the same.
    if (!isRefusal(error) && getToken() === token) void sync(true);
    throw error;
  }
  change.end();
  // The chat's socket speaks under the identity it was opened with.
  if (getToken() === token && 'anonymous' in patch && hasChatSocket(chatId)) {
    disconnectChat(chatId);
    if (state().openChatId === chatId) connectChat(chatId);
  }
}
