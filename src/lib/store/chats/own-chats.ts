import { getToken } from '../../api';
import { badAnswer, isRefusal } from '../../api-error';
import { ask } from '../../ask';
import { insist } from '../../carry-out';
import type { ChatRecord, MemberPermissions, ReactionPolicy } from '../../records';
import { completeChat } from '../../records/complete';
import { state } from '../state';
import { holdChat, patchChat } from './chats';
import { withOff } from './fetched-chat';
import { sync, syncIfSoon } from './sync';

/** The id of the user's saved-messages chat, which the server makes on first use. */
export async function openSaved(): Promise<string> {
  const { me, chats } = state();
  const known = me && chats[`sv_${me.id}`];
  if (known) return known.id;
  const token = getToken();
  const chat = completeChat((await ask('POST /saved')).chat);
  if (!chat) throw badAnswer();
  if (getToken() === token) holdChat(chat);
  return chat.id;
}

/** Before saving a form whole: syncs, and returns the chat's record with other people's changes. */
export async function newestChat(held: ChatRecord): Promise<ChatRecord> {
  await syncIfSoon();
  return state().chats[held.id] ?? held;
}

/** One setting per call. */
export type ChatSettingsPatch =
  | { member_perms: Partial<MemberPermissions> }
  | { slow_mode: number }
  | { no_screenshots: boolean }
  | { no_save: boolean }
  | { emoji_mode: 'all' | 'pack' | 'none' }
  | { hide_members: boolean }
  | { auto_delete: number }
  | { reactions_mode: ReactionPolicy['mode']; reactions_allowed: string[] };

/**
 * Pass a function if the body holds more than the change: it runs before each try, since others may
 * have changed the rest.
 */
export async function saveChatSettings(
  chatId: string,
  settings: ChatSettingsPatch | (() => Promise<ChatSettingsPatch>),
): Promise<void> {
  const token = getToken();
  try {
    const { chat } = await insist(async () => {
      const body = typeof settings === 'function' ? await settings() : settings;
      return ask('PUT /chats/:id/settings', { id: chatId, body });
    });
    if (getToken() === token) patchChat(chatId, withOff(chat));
  } catch (error) {
    // The change may have been saved although no answer came.
    if (!isRefusal(error) && getToken() === token) void sync(true);
    throw error;
  }
}
