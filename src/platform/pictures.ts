import { readFile } from './files';

export interface Picture {
  uri: string;
  width: number;
  height: number;
}

/** Without a height, the picture keeps its proportions. */
export interface PictureSize {
  width: number;
  height?: number;
}

/** Draws a source and encodes it. The address is valid until the page closes. */
async function encoded(
  source: CanvasImageSource,
  { width, height }: Required<PictureSize>,
  ...[type, quality]: [type: 'image/jpeg' | 'image/png', quality?: number]
): Promise<Picture> {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const context = canvas.getContext('2d')!;
  if (type === 'image/jpeg') {
    // JPEG has no transparency: without white, a black drawing would become a black square.
    context.fillStyle = '#fff';
    context.fillRect(0, 0, width, height);
  }
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, width, height);
  const bytes = await new Promise<Blob | null>((done) => canvas.toBlob(done, type, quality));
  if (!bytes) throw new Error('picture_not_encoded');
  return { uri: URL.createObjectURL(bytes), width, height };
}

export const jpegOf = (
  source: CanvasImageSource,
  quality: number,
  size: Required<PictureSize>,
): Promise<Picture> => encoded(source, size, 'image/jpeg', quality);

/** Encodes a picture again into a temporary file, resized if `size` is given. */
export async function saveAsJpeg(
  uri: string,
  quality: number,
  size?: PictureSize,
): Promise<Picture> {
  const image = await createImageBitmap(await readFile(uri));
  try {
    const width = size?.width ?? image.width;
    const height = size?.height ?? Math.round((image.height * width) / image.width);
    return await jpegOf(image, quality, { width, height });
  } finally {
    image.close();
  }
}

/**
 * Saves the middle of a picture as a small square in a temporary file: as a JPEG if a quality is
 * given, otherwise as a PNG, which keeps transparency.
 */
export async function saveAsSquare(
  { uri }: Picture,
  side: number,
  quality?: number,
): Promise<Picture> {
  const whole = await createImageBitmap(await readFile(uri));
  const edge = Math.min(whole.width, whole.height);
  const [left, top] = [(whole.width - edge) / 2, (whole.height - edge) / 2];
  const middle = await createImageBitmap(whole, left, top, edge, edge);
  const size = { width: side, height: side };
  try {
    return quality === undefined
      ? await encoded(middle, size, 'image/png')
      : await jpegOf(middle, quality, size);
  } finally {
    whole.close();
    middle.close();
  }
}

/** Browsers don't close a page while the user chooses a picture. */
export const pickedPictures = (): string[] => [];
export const lostPhoto = async (_before: readonly string[]): Promise<Picture | null> => null;

/** Temporary pictures disappear with the page. */
export async function deleteStrayPictures(_isNeeded: (name: string) => boolean): Promise<void> {}

/** The browser caches pictures, and the server's response to a sign-out clears that cache. */
export async function forgetShownPictures(): Promise<void> {}
