/**
 * The page's files. A picked file has a "blob:" address, valid until the page closes. Files that
 * must survive a reload are copied to the browser's private file system, as "opfs:/folder/name".
 */
const SCHEME = 'opfs:/';

export const cacheFolder = (): string => SCHEME + 'cache/';
export const documentFolder = (): string => SCHEME + 'documents/';

const isOwn = (uri: string) => uri.startsWith(SCHEME);

const segments = (uri: string) => uri.slice(SCHEME.length).split('/').filter(Boolean);

async function directory(names: string[], create: boolean): Promise<FileSystemDirectoryHandle> {
  let handle = await navigator.storage.getDirectory();
  for (const name of ['files', ...names]) {
    handle = await handle.getDirectoryHandle(name, { create });
  }
  return handle;
}

/** In private windows, Firefox has no file system and throws a SecurityError. */
const isMissing = (error: unknown) =>
  error instanceof DOMException && /^(?:NotFound|Security)Error$/.test(error.name);

/** Files by "blob:" address. Fetching the address would copy the whole file into memory. */
const held = new Map<string, Blob>();

/** The address of a file that the user has picked or dropped. */
export function addressOfPicked({ uri, file }: { uri: string; file?: Blob }): string {
  if (file) held.set(uri, file);
  return uri;
}

/** The bytes of a file of this module, or of an address that the browser can fetch. */
export async function readFile(uri: string): Promise<Blob> {
  const file = held.get(uri);
  if (file) return file;
  if (!isOwn(uri)) return (await fetch(uri)).blob();
  const names = segments(uri);
  const name = names.pop() ?? '';
  return (await (await directory(names, false)).getFileHandle(name)).getFile();
}

const shown = new Map<string, Promise<string>>();

/** An address that a view can show. It stays the same until the file is deleted. */
export function shownAddress(uri: string): Promise<string> {
  if (!isOwn(uri)) return Promise.resolve(uri);
  let address = shown.get(uri);
  if (!address) {
    address = readFile(uri).then((file) => URL.createObjectURL(file));
    address.catch(() => shown.delete(uri));
    shown.set(uri, address);
  }
  return address;
}

/** 0 when the file can't be read. */
export async function fileSize(uri: string): Promise<number> {
  try {
    const file = await readFile(uri);
    await file.slice(0, 1).arrayBuffer(); // fails if the file has changed since it was picked
    return file.size;
  } catch {
    return 0;
  }
}

/** Copies into a folder, created if missing, and returns the copy's address. */
export async function copyFile(from: string, toFolder: string, name: string): Promise<string> {
  const source = await readFile(from);
  const handle = await (
    await directory(segments(toFolder), true)
  ).getFileHandle(name, { create: true });
  const copy = await handle.createWritable();
  await copy.write(source); // the browser writes in the background
  await copy.close();
  return `${toFolder.replace(/\/*$/, '')}/${name}`;
}

async function remove(uri: string, recursive: boolean): Promise<void> {
  const names = segments(uri);
  const name = names.pop() ?? '';
  try {
    await (await directory(names, false)).removeEntry(name, { recursive });
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
}

/** Moves into a folder, created if missing, and returns the new address. */
export async function moveFile(from: string, toFolder: string, name: string): Promise<string> {
  const uri = await copyFile(from, toFolder, name);
  await deleteFile(from);
  return uri;
}

/** Reads a file in parts, for files that are too large for the memory. */
export interface OpenFile {
  /** Returns fewer bytes at the end of the file. */
  read(from: number, length: number): Promise<Uint8Array>;
  /** Copies a part into a temporary file of that name; a shorter one at the end of the file. */
  cut(from: number, length: number, name: string): Promise<{ uri: string; size: number }>;
  close(): void;
}

export async function openFile(uri: string): Promise<OpenFile> {
  const file = await readFile(uri);
  // A file that was changed or deleted since it was picked can't be read.
  const bytesOf = (from: number, length: number) =>
    file
      .slice(from, from + length)
      .arrayBuffer()
      .catch(() => new ArrayBuffer());
  return {
    read: async (from, length) => new Uint8Array(await bytesOf(from, length)),
    async cut(from, length) {
      const part = new Blob([await bytesOf(from, length)]);
      return {
        uri: addressOfPicked({ uri: URL.createObjectURL(part), file: part }),
        size: part.size,
      };
    },
    close: () => undefined,
  };
}

/** Replaces the bytes from `at` on. */
export interface Patch {
  at: number;
  bytes: Uint8Array<ArrayBuffer>;
}

/** Patches a picked file, for this app only. Patches must be sorted and must not overlap. */
export async function patchPicked(uri: string, patches: readonly Patch[]): Promise<void> {
  const file = await readFile(uri);
  const pieces: BlobPart[] = [];
  let end = 0;
  for (const { at, bytes } of patches) {
    pieces.push(file.slice(end, at), bytes);
    end = at + bytes.length;
  }
  held.set(uri, new Blob([...pieces, file.slice(end)], { type: file.type }));
}

/** A file that doesn't exist counts as deleted. */
export async function deleteFile(uri: string): Promise<void> {
  if (uri.startsWith('blob:')) {
    held.delete(uri);
    return URL.revokeObjectURL(uri);
  }
  if (!isOwn(uri)) return;
  const address = shown.get(uri);
  shown.delete(uri);
  void address?.then(
    (url) => URL.revokeObjectURL(url),
    () => undefined,
  );
  await remove(uri, false);
}

export const deleteFolder = (uri: string): Promise<void> => remove(uri, true);

/** The addresses of the files in a folder; empty if it is missing. */
export async function filesIn(uri: string): Promise<string[]> {
  const found: string[] = [];
  try {
    const handle = await directory(segments(uri), false);
    for await (const entry of handle.values()) {
      if (entry.kind === 'file') found.push(`${uri.replace(/\/*$/, '')}/${entry.name}`);
    }
  } catch (error) {
    if (!isMissing(error)) throw error;
  }
  return found;
}

async function sizeOf(handle: FileSystemDirectoryHandle): Promise<number> {
  let size = 0;
  for await (const entry of handle.values()) {
    size +=
      entry.kind === 'file'
        ? (await (entry as FileSystemFileHandle).getFile()).size
        : await sizeOf(entry as FileSystemDirectoryHandle);
  }
  return size;
}

/** The size of a folder with its subfolders; 0 if it is missing. */
export async function folderSize(uri: string): Promise<number> {
  try {
    return await sizeOf(await directory(segments(uri), false));
  } catch (error) {
    if (!isMissing(error)) throw error;
    return 0;
  }
}
