/** Which files of a chat the user may see, and what may be done with them. */
import { isProtectedMedia } from '@/lib/media';
import { isPrivateStaff, isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord, FileItemRecord } from '@/lib/records';
import { canDownloadOriginal, originalInWindow, type OriginalSource } from '@/lib/share/original';

/** Whether the file is fetched with the session's headers and never stored. */
export const isRestricted = (
  file: FileItemRecord,
  chatId: string,
  chat: ChatRecord | undefined,
): boolean => file.private || isProtectedChat(chat, chatId) || isProtectedMedia(file.url);

export function isVisible(
  file: FileItemRecord,
  chatId: string,
  chat: ChatRecord | undefined,
  myId: string | undefined,
): boolean {
  if (!isRestricted(file, chatId, chat)) return true;
  if (!chat?.role) return false;
  return !file.private || (!!myId && file.private_thread === myId) || isPrivateStaff(chat);
}

export const originalOf = (file: FileItemRecord, chatId: string): OriginalSource => ({
  chatId,
  seq: file.seq,
  uri: file.url,
  fileId: file.id,
});

export const hasOriginal = (
  file: FileItemRecord,
  chatId: string,
  chat: ChatRecord | undefined,
): boolean =>
  !file.private &&
  !file.archived &&
  !file.private_thread &&
  (file.kind === 'image' || file.kind === 'video') &&
  originalInWindow(file.original_until) &&
  canDownloadOriginal(chat, originalOf(file, chatId));
