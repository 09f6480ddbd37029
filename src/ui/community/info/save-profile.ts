import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';

type Profile = Partial<Pick<ChatRecord, 'title' | 'about' | 'visibility'>>;

/**
 * Saves a chat's title, description or visibility, and shows it at once. A function as `profile` is
 * called for each try, to keep what others have changed.
 */
export async function saveProfile(
  id: string,
  profile: Profile | (() => Promise<Profile>),
): Promise<void> {
  const saved = await insist(async () => {
    const body = typeof profile === 'function' ? await profile() : profile;
    await ask('PATCH /chats/:id', { id, body });
    return body;
  });
  patchChat(id, saved);
  void sync(true);
}
