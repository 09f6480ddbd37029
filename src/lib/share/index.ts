/** Saves, shares and opens attachments and texts outside the app. */

import { create } from 'zustand';
import { t } from '@/i18n';
import { copyFile, deleteFolder } from '@/platform/files';
import { mayUseGallery, saveToGallery } from '@/platform/gallery';
import { handOver } from '@/platform/hand-over';
import { canShareFiles, shareFile, shareText } from '@/platform/share-sheet';
import { dateNow } from '@/platform/time';
import { ApiError } from '../api-error';
import { isProtectedMedia } from '../media';
import { cachedMediaUri, cacheViewedMedia } from '../media-cache';
import { randomDigits } from '../outgoing-copies';
import type { MessageRecord } from '../records';
import { toast } from '../toast';
import { localCopy, safeName } from './copies';
import { sharedFolder } from './folder';
import { hasFile, isAddress, isRestricted } from './rules';

export { safeName } from './copies';
export { canForward, canSave, canShare } from './rules';

/** Asks for permission before the download. `getFile` returns a local file. */
export async function saveMediaToPhone(getFile: () => Promise<string>): Promise<void> {
  if (!(await mayUseGallery())) throw new Error('save_denied');
  await saveToGallery(await getFile());
}

export const saveToPhone = (message: MessageRecord): Promise<void> =>
  saveMediaToPhone(() => localCopy(message));

export const savedText = (isVideo: boolean): string =>
  t(isVideo ? 'chat.videoSavedToGalleryId' : 'chat.imageSavedToGalleryId');

async function passOnText(text: string): Promise<void> {
  if ((await shareText(text)) === 'clipboard') toast(t('chat.copiedId'));
}

/** Opens the system's share sheet with the message's file, or with its text if it has none. */
export async function shareOut(message: MessageRecord): Promise<void> {
  if (isRestricted(message)) throw new ApiError(403, 'forbidden');
  if (isAddress(message)) return passOnText(message.media?.url ?? '');
  if (!hasFile(message)) return passOnText(message.text);
  const uri = await localCopy(message);
  await shareFile({ uri, mime: message.media?.mime, title: t('chat.shareId') });
}

const fileNameIn = (url: string) => url.split(/[?#]/, 1)[0]!.split('/').at(-1)!;

export interface AttachmentOptions {
  mime?: string;
  /** The file name that the receiving app sees. */
  name?: string;
  /** Never passes the file to other apps. */
  browserOnly?: boolean;
}

/** The files that are being opened, by URL. */
export const useOpening = create<Readonly<Record<string, true>>>(() => ({}));

/**
 * Opens a file: in another app if there is a local copy, otherwise in the browser. A web page
 * downloads it. Ignores further presses while a large file loads.
 */
export async function openAttachment(url: string, options?: AttachmentOptions): Promise<void> {
  if (useOpening.getState()[url]) return;
  useOpening.setState({ [url]: true });
  try {
    await bring(url, options);
  } catch (error) {
    // Browsers throw a TypeError when the connection fails.
    throw error instanceof TypeError ? new ApiError(0, 'offline') : error;
  } finally {
    useOpening.setState(({ [url]: _, ...others }) => others, true);
  }
}

async function bring(
  url: string,
  { mime, name, browserOnly = false }: AttachmentOptions = {},
): Promise<void> {
  if (isProtectedMedia(url)) throw new ApiError(403, 'forbidden');
  const viewed = browserOnly ? null : cachedMediaUri(url);
  if (!viewed || !(await canShareFiles())) {
    if (!browserOnly) void cacheViewedMedia(url);
    await handOver(url, safeName(name ?? fileNameIn(url)));
    return;
  }
  const folder = `${sharedFolder()}open-${dateNow().toString(36)}-${randomDigits(10)}/`;
  try {
    const uri = name ? await copyFile(viewed, folder, safeName(name)) : viewed;
    await shareFile({ uri, mime, title: t('chat.shareId') });
  } finally {
    await deleteFolder(folder);
  }
}

/** Always granted: the pickers ask for permission themselves. */
export const galleryPermission = async (): Promise<{ granted: boolean }> => ({ granted: true });
