import { carryOut } from '@/lib/carry-out';
import type { ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';

/** Saves what a chat is called and who may join, and shows it at once. */
export async function saveProfile(
  id: string,
  profile: Partial<Pick<ChatRecord, 'title' | 'about' | 'visibility'>>,
): Promise<void> {
  await carryOut('PATCH /chats/:id', { id, body: profile });
  patchChat(id, profile);
  void sync(true);
}
