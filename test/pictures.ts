/**
 * Pictures and videos without pixels: files that contain only their size, "4000x3000". The device
 * makes files of them that contain the new size and the quality, "1600x1200 0.72".
 */
import fs from 'node:fs';
import path from 'node:path';
import { fileURLToPath, pathToFileURL } from 'node:url';

interface Size {
  width: number;
  height: number;
}

let made = 0;

/**
 * Writes the size and quality as the file's whole content and returns the same size with its
 * address. KELVOR_TEST_FILES must be set, or joining the path throws.
 */
function save({ width, height }: Size, quality = 1) {
  made += 1;
  const folder = path.join(process.env.KELVOR_TEST_FILES!, 'cache', 'ImageManipulator');
  fs.mkdirSync(folder, { recursive: true });
  // The process number keeps parallel test workers apart, and the counter separates files made in
  // the same millisecond.
  const file = path.join(folder, `made-${process.pid}-${Date.now()}-${made}.jpg`);
  fs.writeFileSync(file, `${width}x${height} ${quality}`);
  // Rounded up to whole seconds plus one, so the file is dated one to two seconds ahead.
  const now = Math.ceil(Date.now() / 1_000) + 1; // of the test's clock, not of this machine's
  fs.utimesSync(file, now, now);
  return { uri: pathToFileURL(file).href, width, height };
}

function sizeOf(uri: string): Size {
  // Only the start has to match, so files made by save, with a quality at the end, can be read
  // again. Anything else throws.
  const [, width, height] = /^(\d+)x(\d+)/.exec(fs.readFileSync(fileURLToPath(uri), 'utf8')) ?? [];
  if (!width) throw new Error('not a picture');
  return { width: Number(width), height: Number(height) };
}

class Work {
  #change: Partial<Size> = {};
  constructor(private readonly uri: string) {}
  resize(size: Partial<Size>) {
    this.#change = size;
    return this;
  }
  async renderAsync() {
    const before = sizeOf(this.uri);
    const width = this.#change.width ?? before.width;
    // Without a height the proportions are kept: 4000x3000 at a width of 1600 gives 3000 × 1600 /
    // 4000 = 1200.
    const height = this.#change.height ?? Math.round((before.height * width) / before.width);
    return {
      width,
      height,
      saveAsync: async ({ compress = 1 } = {}) => save({ width, height }, compress),
      release() {},
    };
  }
  release() {}
}

export const imageManipulator = {
  ImageManipulator: { manipulate: (uri: string) => new Work(uri) },
  SaveFormat: { JPEG: 'jpeg', PNG: 'png', WEBP: 'webp' },
};

export const videoThumbnails = {
  getThumbnailAsync: async (uri: string, { quality = 1 } = {}) => save(sizeOf(uri), quality),
};
