import { ApiError } from '@/lib/api-error';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { ChatRecord } from '@/lib/records';
import { patchChat, sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { type Visit } from '../../kit';

/** Says why, and looks whether the right to do so has gone. */
export function tellRefusal(error: unknown, stays: Visit): void {
  if (stays()) toast(errText(error), 'err');
  if (error instanceof ApiError && error.status === 403) void sync(true);
}

/** Saves what a chat is called and who may join, and shows it at once. */
export async function saveProfile(
  id: string,
  profile: Partial<Pick<ChatRecord, 'title' | 'about' | 'visibility'>>,
): Promise<void> {
  await carryOut('PATCH /chats/:id', { id, body: profile });
  patchChat(id, profile);
  void sync(true);
}
