import { getToken } from '../../api';
import { isRefusal } from '../../api-error';
import { carryOut, inTurn } from '../../carry-out';
import { type ChatPrefPatch, currentMutePatch } from '../../mute';
import { connectChat, disconnectChat, hasChatSocket } from '../live/chat-socket';
import { state } from '../state';
import { forgetDeniedChat, patchChat } from './chats';
import { beginPrefChange } from './pref-changes';
import { sync } from './sync';

/** Changes the user's own settings of a chat: shown at once, undone when the server refuses. */
export async function setChatPref(chatId: string, patch: ChatPrefPatch): Promise<void> {
  const token = getToken();
  const isHeld = !!state().chats[chatId];
  const local = currentMutePatch(patch);
  const change = beginPrefChange(chatId, local);
  patchChat(chatId, local);
  try {
    await inTurn(`settings of ${chatId}`, () =>
      carryOut('PATCH /chats/:id/me', { id: chatId, body: patch }),
    );
    change.confirm();
  } catch (error) {
    if (getToken() === token) {
      if (isHeld) patchChat(chatId, change.before());
      forgetDeniedChat(chatId, error);
    }
    change.end();
    // The change may have been saved although no answer came.
    if (!isRefusal(error) && getToken() === token) void sync(true);
    throw error;
  }
  change.end();
  // The chat's socket keeps the identity it was opened with.
  if (getToken() === token && 'anonymous' in patch && hasChatSocket(chatId)) {
    disconnectChat(chatId);
    if (state().openChatId === chatId) connectChat(chatId);
  }
}
