/** The native half of expo-file-system over real files; its TypeScript half runs as on a phone. */
import fs from 'node:fs';
import os from 'node:os';
import path from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

/** Stays the same when a test starts the app again. */
const root = (process.env.KELVOR_TEST_FILES ??= fs.mkdtempSync(
  path.join(os.tmpdir(), 'kelvor-files-'),
));

/**
 * Creates the folder at once, so the app finds it on its first access. The slash at the end
 * matters when a name is resolved against the address: without it, the name would replace the
 * folder's own.
 */
const folder = (name: string) => {
  fs.mkdirSync(path.join(root, name), { recursive: true });
  return `${pathToFileURL(path.join(root, name)).href}/`;
};

/**
 * Copying and moving need no more than an address, so a bare object will do as a destination, as
 * in rename.
 */
interface Place {
  uri: string;
}
type Destination = Place & { name?: string };

/**
 * What files and folders have in common. The uri is the only state: the path is derived from it on
 * each access, so a move only has to replace the uri.
 */
class Entry {
  constructor(public uri: string) {}
  get path() {
    return fileURLToPath(this.uri);
  }
  get exists() {
    return fs.existsSync(this.path);
  }
  validatePath() {}
  /**
   * Also removes a folder with its contents, and throws if nothing is there.
   */
  delete() {
    fs.rmSync(this.path, { recursive: true });
  }
  rename(name: string) {
    this.moveSync({ uri: new URL(name, this.uri.replace(/\/$/, '')).href });
  }
  /** If the destination is a folder, the name stays. */
  target({ uri }: Destination) {
    const to = fileURLToPath(uri);
    const isFolder = fs.existsSync(to) && fs.statSync(to).isDirectory();
    // /a/x.jpg goes to /b/x.jpg if /b is an existing folder, and otherwise becomes /b itself.
    return isFolder ? path.join(to, path.basename(this.path)) : to;
  }
  copySync(to: Destination, { overwrite = false } = {}) {
    const mode = overwrite ? 0 : fs.constants.COPYFILE_EXCL;
    fs.cpSync(this.path, this.target(to), { recursive: true, mode });
  }
  moveSync(to: Destination) {
    const target = this.target(to);
    fs.renameSync(this.path, target);
    // Set only after the rename has succeeded, so after a failed move the entry still points to
    // the old place.
    this.uri = pathToFileURL(target).href;
  }
  async copy(to: Destination, options?: { overwrite?: boolean }) {
    this.copySync(to, options);
  }
  async move(to: Destination) {
    this.moveSync(to);
  }
}

/**
 * Keeps its own offset and passes it to each call, so reading and writing go on from one shared
 * position, which the app can also set.
 */
class FileHandle {
  offset = 0;
  constructor(private readonly file: number) {}
  get size() {
    return fs.fstatSync(this.file).size;
  }
  readBytes(length: number) {
    const bytes = new Uint8Array(length);
    const read = fs.readSync(this.file, bytes, 0, length, this.offset);
    this.offset += read;
    // Near the end, fewer bytes come than asked for: in a file of 10 bytes at offset 8,
    // readBytes(4) returns 2 bytes, and the next call returns an empty array.
    return bytes.subarray(0, read);
  }
  writeBytes(bytes: Uint8Array) {
    this.offset += fs.writeSync(this.file, bytes, 0, bytes.length, this.offset);
  }
  close() {
    fs.closeSync(this.file);
  }
}

class FileSystemFile extends Entry {
  get size() {
    return this.exists ? fs.statSync(this.path).size : 0;
  }
  info() {
    return { exists: this.exists, modificationTime: fs.statSync(this.path).mtimeMs };
  }
  create({ intermediates = false, overwrite = false } = {}) {
    if (intermediates) fs.mkdirSync(path.dirname(this.path), { recursive: true });
    // With 'wx', creating a file that already exists throws. With 'w', its content is dropped.
    fs.writeFileSync(this.path, '', { flag: overwrite ? 'w' : 'wx' });
  }
  write(content: string | Uint8Array, { append = false } = {}) {
    fs.writeFileSync(this.path, content, { flag: append ? 'a' : 'w' });
  }
  textSync() {
    return fs.readFileSync(this.path, 'utf8');
  }
  bytesSync() {
    return new Uint8Array(fs.readFileSync(this.path));
  }
  async text() {
    return this.textSync();
  }
  async bytes() {
    return this.bytesSync();
  }
  open(mode = 'rw') {
    // 'r+' keeps the content and needs an existing file, whereas 'wt' empties the file or creates
    // it. An unknown mode is treated like 'rw'.
    const flags = { r: 'r', rw: 'r+', w: 'r+', wa: 'a', wt: 'w' }[mode] ?? 'r+';
    return new FileHandle(fs.openSync(this.path, flags));
  }
}

class FileSystemDirectory extends Entry {
  create({ intermediates = false, idempotent = false } = {}) {
    if (this.exists && idempotent) return;
    fs.mkdirSync(this.path, { recursive: intermediates });
  }
  /**
   * Addresses of folders end in a slash, as those from folder() do.
   */
  listAsRecords() {
    return fs.readdirSync(this.path, { withFileTypes: true }).map((entry) => ({
      isDirectory: entry.isDirectory(),
      uri: pathToFileURL(path.join(this.path, entry.name)).href + (entry.isDirectory() ? '/' : ''),
    }));
  }
}

/**
 * A task has one abort signal for its whole life: cancelling it before start makes the upload fail
 * as well.
 */
class FileSystemUploadTask {
  readonly #abort = new AbortController();
  addListener() {
    return { remove() {} };
  }
  release() {}
  cancel() {
    this.#abort.abort();
  }
  /**
   * An HTTP error status resolves like a success, and the caller has to look at status. Only a
   * failed connection, an unreadable file or cancel rejects.
   */
  async start(url: string, file: Place, options: { httpMethod: string; headers: HeadersInit }) {
    const response = await fetch(url, {
      method: options.httpMethod,
      headers: options.headers,
      body: fs.readFileSync(fileURLToPath(file.uri)),
      signal: this.#abort.signal,
    });
    return { status: response.status, headers: {}, body: await response.text() };
  }
}

export default {
  FileSystemFile,
  FileSystemDirectory,
  FileSystemUploadTask,
  documentDirectory: folder('documents'),
  cacheDirectory: folder('cache'),
  bundleDirectory: folder('bundle'),
};
