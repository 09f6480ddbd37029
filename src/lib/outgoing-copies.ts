import {
  copyFile,
  deleteFile,
  deleteFolder,
  documentFolder,
  filesIn,
  moveFile,
} from '@/platform/files';
import { steadyNow } from '@/platform/time';

/**
 * Copies of files that wait to be sent. The system may delete a picked file, and a page can read it
 * only until it is closed; the copies stay until they are deleted here.
 */
export type CopyFolder = 'outgoing-video-v1' | 'outgoing-file-v1';

const FOLDERS: readonly CopyFolder[] = ['outgoing-video-v1', 'outgoing-file-v1'];

const COPY = /^.*\/(outgoing-(?:video|file)-v1)\/([a-z0-9]+-[a-z0-9]+\.[a-z0-9]{1,8})$/;

const addressOf = (folder: string, name: string) => `${documentFolder()}${folder}/${name}`;

/** Random base-36 digits for a file name: at least one, at most `most`. */
export const randomDigits = (most: number): string =>
  Math.random()
    .toString(36)
    .slice(2, 2 + most) || '0';

/** The file extension in lower case, or undefined. */
export const extensionOf = (uri: string): string | undefined =>
  /\.([A-Za-z0-9]{1,8})$/.exec(uri)?.[1]?.toLowerCase();

/** Names start with the time, so that copies left behind by an earlier run can be recognised. */
async function keep(
  bring: typeof copyFile,
  folder: CopyFolder,
  from: string,
  extension: string,
): Promise<string> {
  const name = `${steadyNow().toString(36)}-${randomDigits(10)}.${extension}`;
  try {
    return await bring(from, documentFolder() + folder, name);
  } catch (error) {
    await deleteFile(addressOf(folder, name)).catch(() => undefined);
    throw error;
  }
}

export const copyForSending = (folder: CopyFolder, from: string, extension: string) =>
  keep(copyFile, folder, from, extension);

/** For a file that nothing else needs. */
export const moveForSending = (folder: CopyFolder, from: string, extension: string) =>
  keep(moveFile, folder, from, extension);

/**
 * The current address of a copy made here; undefined for any other file. iOS moves the app's
 * folders with every update, so a stored address may be outdated.
 */
export function copyAddress(uri: string | undefined): string | undefined {
  const [, folder, name] = COPY.exec(uri ?? '') ?? [];
  return folder && name ? addressOf(folder, name) : undefined;
}

/** Deletes copies; ignores other files. */
export function deleteCopies(...uris: (string | undefined)[]): void {
  for (const uri of uris) {
    const copy = copyAddress(uri);
    if (copy) deleteFile(copy).catch(() => undefined);
  }
}

export function deleteAllCopies(): void {
  for (const folder of FOLDERS) {
    deleteFolder(documentFolder() + folder).catch(() => undefined);
  }
}

const startOfRun = steadyNow();

/** Deletes copies left behind by an earlier run that aren't needed any more. */
export async function deleteStrayCopies(isNeeded: (name: string) => boolean): Promise<void> {
  for (const folder of FOLDERS) {
    for (const uri of await filesIn(documentFolder() + folder)) {
      const name = uri.slice(uri.lastIndexOf('/') + 1);
      if (parseInt(name, 36) < startOfRun && !isNeeded(name)) deleteCopies(uri);
    }
  }
}
