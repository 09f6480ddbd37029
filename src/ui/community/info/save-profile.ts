import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import type { ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';

type Profile = Partial<Pick<ChatRecord, 'title' | 'about' | 'visibility'>>;

/**
 * Saves what a chat is called and who may join, and shows it at once. Where more is sent than was changed, `profile` is
 * asked for it each time: somebody else may have changed the rest.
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
