import type { MemberRecord } from '@/lib/records';
import { canOpenUserProfile } from '@/lib/sender-lookup';
import { useStore } from '@/lib/store';
import { chatMembers } from '@/lib/store/chats/members';
import { useLoad } from '../kit';

async function loadPeople(chatId: string): Promise<readonly MemberRecord[]> {
  const { members, hidden } = await chatMembers(chatId);
  const myId = useStore.getState().me?.id;
  return hidden ? [] : members.filter((one) => one.id !== myId && canOpenUserProfile(one));
}

/** The people of a chat whom one can choose to hear from. */
export const useMembers = (chatId: string | null) => useLoad(chatId, () => loadPeople(chatId!));
