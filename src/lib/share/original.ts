/**
 * Some chats keep photos and videos in original size for a while, and reduce them afterwards. Until
 * then, users who may save them can download the original to the phone's gallery.
 */

import { useEffect, useState } from 'react';
import { lang, t } from '@/i18n';
import { downloadFile } from '@/platform/download';
import { cacheFolder, deleteFolder, fileSize } from '@/platform/files';
import { dateNow } from '@/platform/time';
import { API } from '../api';
import { ApiError } from '../api-error';
import { ask } from '../ask';
import { errText } from '../error-texts';
import { isProtectedMedia, mediaUrl } from '../media';
import { randomDigits } from '../outgoing-copies';
import { isPrivateMessage, isPrivateSequence, isProtectedChat } from '../private-messages';
import type { ChatRecord, FileStatusRecord, MessageRecord } from '../records';
import { useStore } from '../store';
import { toast } from '../toast';
import { savedText, saveMediaToPhone } from './index';

export interface OriginalSource {
  chatId: string;
  seq: number;
  /** The file's address at the server. */
  uri: string;
  /** Known in lists of files. Used instead of the message when that isn't loaded. */
  fileId?: string;
}

const UNAVAILABLE = 'storage_original_unavailable';
const unavailable = () => new ApiError(410, UNAVAILABLE);

/** Longer timers don't work on every device. */
const LONGEST_TIMER_MS = 2_000_000_000;

export const originalInWindow = (time: number | null | undefined, now = dateNow()): boolean =>
  typeof time === 'number' && Number.isFinite(time) && time > now;

/** Renders the caller again once the time has come. */
export function useOriginalDeadline(time: number | null | undefined): void {
  const [turn, setTurn] = useState(0);
  useEffect(() => {
    if (!originalInWindow(time)) return undefined;
    const pause = Math.min(LONGEST_TIMER_MS, Number(time) - dateNow() + 1);
    const timer = setTimeout(() => setTurn(turn + 1), pause);
    return () => clearTimeout(timer);
  }, [time, turn]);
}

const FILE_NAME = /^[\w-]+\.(jpg|jpeg|png|webp|heic|mp4|mov|webm)$/i;

function fileNameOf({ chatId, uri }: OriginalSource): string | null {
  const folder = `${API}/m/c/${chatId}/`;
  const name = uri.startsWith(folder) ? uri.slice(folder.length) : '';
  return FILE_NAME.test(name) ? name : null;
}

/** Whether members may only view media. The team may still save them. */
const restrictsMembers = (chat: ChatRecord): boolean =>
  !!chat.no_save ||
  !!chat.paid ||
  !!chat.academy_id ||
  chat.access_mode === 'subscribers' ||
  chat.visibility === 'private';

export function canDownloadOriginal(
  chat: ChatRecord | null | undefined,
  source: OriginalSource,
): boolean {
  const { chatId, seq, uri } = source;
  return (
    !!chat?.role &&
    !chat.locked_content &&
    !isProtectedChat(chat, chatId) &&
    !(chat.role === 'member' && restrictsMembers(chat)) &&
    Number.isSafeInteger(seq) &&
    seq > 0 &&
    !isPrivateSequence(seq) &&
    !isProtectedMedia(uri) &&
    fileNameOf(source) !== null
  );
}

const showsFile = (message: MessageRecord, uri: string): boolean =>
  !isPrivateMessage(message) &&
  !message.hidden &&
  !message.media?.expired &&
  (message.kind === 'image' || message.kind === 'video') &&
  !!message.media?.key &&
  mediaUrl(message.media.key) === uri;

/** Checked again after every `await`: the account, the chat or the message may have changed. */
function mayDownload(source: OriginalSource, myId: string | undefined): boolean {
  const { me, chats, msgs } = useStore.getState();
  const { chatId, seq, uri, fileId } = source;
  if (!myId || me?.id !== myId || !canDownloadOriginal(chats[chatId], source)) return false;
  const message = msgs[chatId]?.find((one) => one.seq === seq);
  return message ? showsFile(message, uri) : !!fileId;
}

async function findOriginal(
  source: OriginalSource,
  myId: string | undefined,
): Promise<FileStatusRecord | null> {
  if (!mayDownload(source, myId)) return null;
  const { chatId, seq, fileId } = source;
  const answer = await ask('GET /chats/:id/messages/:seq/file', { id: chatId, seq });
  const file = answer?.file;
  const isThere =
    file?.original_available === true &&
    originalInWindow(file.original_until) &&
    (!fileId || file.id === fileId) &&
    Number.isSafeInteger(file.size) &&
    file.size! > 0;
  return isThere && mayDownload(source, myId) ? file : null;
}

/** The time until which the original is available; null if it isn't. */
export const originalDeadline = async (
  source: OriginalSource,
  myId: string,
): Promise<number | null> => (await findOriginal(source, myId))?.original_until ?? null;

export const originalDownloadError = (error: unknown): string =>
  error instanceof ApiError && error.code === UNAVAILABLE
    ? t('storage.originalUnavailable')
    : errText(error);

/** Saves the original to the gallery, and leaves no other copy on the device. */
export async function downloadOriginal(source: OriginalSource): Promise<void> {
  const myId = useStore.getState().me?.id;
  const name = fileNameOf(source);
  if (name === null || !mayDownload(source, myId)) throw unavailable();
  const tag = `${dateNow().toString(36)}-${randomDigits(10)}`;
  const folder = `${cacheFolder()}original-downloads/${tag}/`;
  try {
    await saveMediaToPhone(async () => {
      const before = await findOriginal(source, myId);
      if (!before) throw unavailable();
      const headers = { 'cache-control': 'no-cache', 'x-lang': lang };
      const address = `${source.uri}?original_download=${tag}`;
      const uri = await downloadFile(address, folder, name, headers);
      // It may have been replaced or reduced during the download.
      const after = await findOriginal(source, myId);
      const isWhole =
        after?.id === before.id &&
        after?.size === before.size &&
        (await fileSize(uri)) === before.size;
      if (!isWhole) throw unavailable();
      return uri;
    });
  } finally {
    await deleteFolder(folder).catch(() => undefined);
  }
}

/** Saves the original and shows a notice, even if the user has left the screen. */
export async function saveOriginal(source: OriginalSource, isVideo: boolean): Promise<void> {
  try {
    await downloadOriginal(source);
    toast(savedText(isVideo));
  } catch (error) {
    toast(originalDownloadError(error), 'err');
  }
}
