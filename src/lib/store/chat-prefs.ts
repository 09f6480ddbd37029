import { ask } from '@/lib/ask';
import type { ChatRecord } from '@/lib/records';
import { getToken, path } from '../api';
import { type ChatPrefPatch, currentMutePatch } from '../mute';
import { connectChat, disconnectChat, hasChatSocket } from './chat-socket';
import { forgetDeniedChat, patchChat } from './chats';
import { sessionMap } from './session-memory';
import { state } from './state';

type Pref = 'muted' | 'mute' | 'notify_only' | 'pinned' | 'anonymous';

/**
 * Local changes of settings get a number as they start and another as their request ends, so that an answer
 * requested before that can't bring the old setting back.
 */
interface PendingPref {
  version: number;
  pending: boolean;
  /** What the server last confirmed: the settings before this change may have been a guess themselves. */
  confirmed: Partial<ChatRecord>;
}
const prefs = sessionMap<string, Map<Pref, PendingPref>>();
let counter = 0;

const nextVersion = () => {
  counter += 1;
  return counter;
};

/** To be noted before a chat record is requested. */
export const prefVersionNow = (): number => counter;

/** The held settings that are newer than a chat record requested at that version. */
export function prefsChangedSince(chat: ChatRecord, version: number): Partial<ChatRecord> {
  const changed = [...(prefs.get(chat.id) ?? [])].filter(
    ([, pref]) => pref.pending || pref.version > version,
  );
  return Object.fromEntries(changed.map(([name]) => [name, chat[name]]));
}

export const forgetPref = (chatId: string): void => {
  prefs.delete(chatId);
};

/** Changes the user's own settings of a chat: shown at once, undone when the server refuses. */
export async function setChatPref(chatId: string, patch: ChatPrefPatch): Promise<void> {
  const token = getToken();
  const held = state().chats[chatId];
  const local = currentMutePatch(patch);
  const changed = Object.keys(local) as Pref[];
  const ofChat = prefs.get(chatId) ?? new Map<Pref, PendingPref>();
  prefs.set(chatId, ofChat);
  const confirmed = changed.map((name) => {
    const earlier = ofChat.get(name);
    return [name, earlier?.pending ? earlier.confirmed[name] : held?.[name]];
  });
  const pref: PendingPref = {
    version: nextVersion(),
    pending: true,
    confirmed: Object.fromEntries(confirmed),
  };
  for (const name of changed) ofChat.set(name, pref);

  patchChat(chatId, local);
  try {
    await ask('PATCH', path`/chats/${chatId}/me`, patch);
    for (const name of changed) {
      const later = ofChat.get(name);
      if (later !== pref) Object.assign(later!.confirmed, { [name]: local[name] });
    }
  } catch (error) {
    if (getToken() === token) {
      const latest = changed.filter((name) => prefs.get(chatId)?.get(name) === pref);
      const undone = latest.map((name) => [name, pref.confirmed[name]]);
      if (held) patchChat(chatId, Object.fromEntries(undone));
      forgetDeniedChat(chatId, error);
    }
    throw error;
  } finally {
    pref.pending = false;
    pref.version = nextVersion();
  }
  // The chat's socket speaks under the identity it was opened with.
  if (getToken() === token && 'anonymous' in patch && hasChatSocket(chatId)) {
    disconnectChat(chatId);
    if (state().openChatId === chatId) connectChat(chatId);
  }
}
