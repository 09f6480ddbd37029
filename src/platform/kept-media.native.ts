import { Directory, File, Paths } from 'expo-file-system';
import type { MediaWriter } from './kept-media';

export type { MediaWriter };

export const canKeepMedia = true;

const folder = () => new Directory(Paths.document, 'viewed-media-v1');

/** The address of a kept file; null when it is missing. */
export function keptMediaUri(name: string): string | null {
  const file = new File(folder(), name);
  return file.exists ? file.uri : null;
}

/** The names of the kept files, without folders, in a single native call. */
export function keptMediaNames(): string[] {
  const directory = folder();
  if (!directory.exists) return [];
  return directory
    .listAsRecords()
    .filter((entry) => !entry.isDirectory)
    .map((entry) => Paths.basename(entry.uri));
}

export function deleteKeptMedia(name: string): void {
  const file = new File(folder(), name);
  if (file.exists) file.delete();
}

export function deleteAllKeptMedia(): void {
  const directory = folder();
  if (directory.exists) directory.delete();
}

/** Writes under a temporary name, so that a partial file is never taken for a complete one. */
export function writeKeptMedia(name: string): MediaWriter {
  const directory = folder();
  directory.create({ intermediates: true, idempotent: true });
  const file = new File(directory, `${name}.part`);
  file.create({ overwrite: true });
  const handle = file.open();
  return {
    write: (chunk) => handle.writeBytes(chunk),
    finish() {
      handle.close();
      file.rename(name);
    },
    abandon() {
      try {
        handle.close();
      } finally {
        if (file.exists) file.delete();
      }
    },
  };
}
