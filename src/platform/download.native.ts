/*
 * Downloads into a part file beside the target and moves it to its final name only once it is
 * complete. A transfer that fails therefore leaves nothing under that name, and `findDownload` can
 * take a non-empty file there as whole.
 */
import { Directory, File } from 'expo-file-system';
import type { Headers } from './download';
import { dateNow } from './time';

export type { Headers };

let count = 0;

export async function downloadFile(
  url: string,
  folder: string,
  name: string,
  headers?: Headers,
): Promise<string> {
  const directory = new Directory(folder);
  directory.create({ intermediates: true, idempotent: true });
  // Keeps two downloads that start in the same millisecond from sharing a part file.
  count += 1;
  const part = new File(directory, `${dateNow().toString(36)}-${count}.part`);
  try {
    await File.downloadFileAsync(url, part, { headers, idempotent: true });
    const whole = new File(directory, name);
    if (whole.exists) whole.delete(); // another download of the same file was faster
    await part.move(whole);
    // `move` has updated `part` to its new place, so this is the final address.
    return part.uri;
  } catch (error) {
    if (part.exists) part.delete();
    throw error;
  }
}

export const downloadToPlay = downloadFile;

export async function findDownload(folder: string, name: string): Promise<string | null> {
  const file = new File(folder, name);
  if (!file.exists) return null;
  if (file.size > 0) return file.uri;
  file.delete(); // an existing file would block later copies
  return null;
}
