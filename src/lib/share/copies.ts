/** Copies of attachments for other apps, under their original file names. */

import { lang } from '@/i18n';
import { fileNameInOneLine } from '@/i18n/text';
import { downloadFile, findDownload } from '@/platform/download';
import { copyFile, shownAddress } from '@/platform/files';
import { ApiError } from '../api-error';
import { mediaUrl } from '../media';
import { cachedMediaUri } from '../media-cache';
import type { MessageRecord } from '../records';
import { sharedFolder } from './folder';
import { isRestricted } from './rules';

/** Removes everything that a file system could read as a path. */
export function safeName(name: string): string {
  const safe = fileNameInOneLine(name).replace(/[\\/:*?"<>|]/g, '_');
  return ['', '.', '..'].includes(safe) ? 'file' : safe;
}

/** The message's file on this device, downloaded if necessary. */
export async function localCopy(message: MessageRecord): Promise<string> {
  if (isRestricted(message)) throw new ApiError(403, 'forbidden');
  if (message.local_uri) return shownAddress(message.local_uri);
  const { key, name: ownName } = message.media ?? {};
  if (!key) throw new Error('no_media');
  const url = mediaUrl(key);
  const viewed = cachedMediaUri(url);
  const isFile = message.kind === 'file';
  if (viewed && !isFile) return viewed;

  // One folder per key, so that the same file is downloaded only once.
  const tail = key.slice(key.lastIndexOf('/') + 1);
  const folder = `${sharedFolder()}asset-${tail.replace(/[^A-Za-z0-9_.-]/g, '_') || 'media'}/`;
  const name = safeName((isFile && ownName) || tail);
  return (
    (await findDownload(folder, name)) ??
    (viewed ? copyFile(viewed, folder, name) : downloadFile(url, folder, name, { 'x-lang': lang }))
  );
}
