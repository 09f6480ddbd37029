import { api, getToken, path } from '../api';
import { type ChatPrefPatch, currentMutePatch } from '../mute';
import { connectChat, disconnectChat, hasChatSocket } from './chat-socket';
import { forgetDeniedChat, patchChat } from './chats';
import { sessionMap } from './session-memory';
import { state } from './state';

/**
 * Local changes of mutes get a number as they start and another as their request ends, so that an answer
 * requested before that can't bring the old mute back.
 */
interface PendingPref {
  version: number;
  pending: boolean;
}
const prefs = sessionMap<string, PendingPref>();
let counter = 0;

const nextVersion = () => {
  counter += 1;
  return counter;
};

/** To be noted before a chat record is requested. */
export const prefVersionNow = (): number => counter;

export function prefChangedSince(chatId: string, version: number): boolean {
  const pref = prefs.get(chatId);
  return !!pref && (pref.pending || pref.version > version);
}

export const forgetPref = (chatId: string): void => {
  prefs.delete(chatId);
};

/** Changes the user's own settings of a chat: shown at once, undone when the server refuses. */
export async function setChatPref(chatId: string, patch: ChatPrefPatch): Promise<void> {
  const token = getToken();
  const before = state().chats[chatId];
  const local = currentMutePatch(patch);
  const pref: PendingPref | undefined =
    'muted' in local ? { version: nextVersion(), pending: true } : undefined;
  if (pref) prefs.set(chatId, pref);
  const isLatest = () => !!pref && prefs.get(chatId) === pref;

  patchChat(chatId, local);
  try {
    await api('PATCH', path`/chats/${chatId}/me`, patch);
  } catch (error) {
    if (getToken() === token) {
      if (before) {
        const { muted, mute, notify_only, pinned, anonymous } = before;
        patchChat(chatId, {
          ...(isLatest() && { muted, mute, notify_only }),
          ...('pinned' in patch && { pinned }),
          ...('anonymous' in patch && { anonymous }),
        });
      }
      forgetDeniedChat(chatId, error);
    }
    throw error;
  } finally {
    if (pref && isLatest()) {
      pref.pending = false;
      pref.version = nextVersion();
    }
  }
  // The chat's socket speaks under the identity it was opened with.
  if (getToken() === token && 'anonymous' in patch && hasChatSocket(chatId)) {
    disconnectChat(chatId);
    if (state().openChatId === chatId) connectChat(chatId);
  }
}
