/*
 * Lists the people of a chat whom the user can pick, loaded under the chat's id. The user and
 * anyone whose profile can't be opened are left out.
 */
import type { MemberRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { useStore } from '@/lib/store';
import { chatMembers } from '@/lib/store/chats/members';
import { useLoad } from '../kit';

async function loadPeople(chatId: string): Promise<readonly MemberRecord[]> {
  const { members, hidden } = await chatMembers(chatId);
  const myId = useStore.getState().me?.id;
  // A hidden member list gives no choices, even if members came with it.
  return hidden ? [] : members.filter((one) => one.id !== myId && canOpenUserProfile(one));
}

/** The members of a chat to choose from. */
export const useMembers = (chatId: string | null) => useLoad(chatId, () => loadPeople(chatId!));
