import { Directory, File, FileMode, Paths } from 'expo-file-system';
import type { OpenFile, Patch } from './files';

export type { OpenFile, Patch };

const folder = (directory: Directory) => directory.uri.replace(/\/*$/, '/');

/** The system may delete files here if space runs short. Ends in "/". */
export const cacheFolder = (): string => folder(Paths.cache);

/** Files here stay until the app deletes them. Ends in "/". */
export const documentFolder = (): string => folder(Paths.document);

/** iOS moves the app's folders with every update. */
const MOVED = /^file:.*\/Containers\/Data\/Application\/[^/]+\/Documents\//;

/** An address that a view can show. `uri` may be from before an update of the app. */
export const shownAddress = async (uri: string): Promise<string> =>
  uri.replace(MOVED, documentFolder);

/** 0 when the file can't be read. */
export async function fileSize(uri: string): Promise<number> {
  try {
    return new File(uri).size || 0;
  } catch {
    return 0;
  }
}

const placeIn = (folder: string, name: string): File => {
  const directory = new Directory(folder);
  directory.create({ intermediates: true, idempotent: true });
  return new File(directory, name);
};

/** Copies into a folder, created if missing, and returns the copy's address. */
export async function copyFile(from: string, toFolder: string, name: string): Promise<string> {
  const copy = placeIn(toFolder, name);
  await new File(from).copy(copy);
  return copy.uri;
}

/** Moves into a folder, created if missing, and returns the new address. Fast for any file size. */
export async function moveFile(from: string, toFolder: string, name: string): Promise<string> {
  const place = placeIn(toFolder, name);
  await new File(from).move(place);
  return place.uri;
}

/** The address of a file that the user has picked. */
export const addressOfPicked = ({ uri }: { uri: string; file?: Blob }): string => uri;

/** For files that are too large for the memory. */
export async function openFile(uri: string): Promise<OpenFile> {
  const handle = new File(uri).open(FileMode.ReadOnly);
  const read = (from: number, length: number) => {
    handle.offset = from;
    return handle.readBytes(length);
  };
  return {
    read: async (from, length) => read(from, length),
    async cut(from, length, name) {
      const bytes = read(from, length);
      const part = new File(Paths.cache, name);
      try {
        part.create({ overwrite: true });
        part.write(bytes);
      } catch (error) {
        if (part.exists) part.delete(); // the storage may be full
        throw error;
      }
      return { uri: part.uri, size: bytes.length };
    },
    close: () => handle.close(),
  };
}

/** Patches the device's copy of a picked file. */
export async function patchPicked(uri: string, patches: readonly Patch[]): Promise<void> {
  if (!uri.startsWith(cacheFolder())) return; // never the user's original
  const handle = new File(uri).open(FileMode.ReadWrite);
  try {
    for (const { at, bytes } of patches) {
      handle.offset = at;
      handle.writeBytes(bytes);
    }
  } finally {
    handle.close();
  }
}

/** A file that doesn't exist counts as deleted. */
export async function deleteFile(uri: string): Promise<void> {
  const file = new File(uri);
  if (file.exists) file.delete();
}

export async function deleteFolder(uri: string): Promise<void> {
  const directory = new Directory(uri);
  if (directory.exists) directory.delete();
}

/** The addresses of the files in a folder; empty if it is missing. */
export async function filesIn(uri: string): Promise<string[]> {
  const directory = new Directory(uri);
  if (!directory.exists) return [];
  return directory
    .listAsRecords()
    .filter((entry) => !entry.isDirectory)
    .map((entry) => entry.uri);
}

const sizeOf = (directory: Directory): number =>
  directory
    .list()
    .reduce((sum, one) => sum + (one instanceof Directory ? sizeOf(one) : one.size || 0), 0);

/** The size of a folder with its subfolders; 0 if it is missing. */
export async function folderSize(uri: string): Promise<number> {
  const directory = new Directory(uri);
  return directory.exists ? sizeOf(directory) : 0;
}
