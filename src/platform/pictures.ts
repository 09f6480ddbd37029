import { readFile } from './files';

export interface Picture {
  uri: string;
  width: number;
  height: number;
}

/** Without a height it follows from the width. */
export interface PictureSize {
  width: number;
  height?: number;
}

/** Draws something and encodes it; the result lives as long as the page. */
export async function jpegOf(
  source: CanvasImageSource,
  quality: number,
  { width, height }: Required<PictureSize>,
): Promise<Picture> {
  const canvas = document.createElement('canvas');
  Object.assign(canvas, { width, height });
  const context = canvas.getContext('2d')!;
  context.imageSmoothingQuality = 'high';
  context.drawImage(source, 0, 0, width, height);
  const bytes = await new Promise<Blob | null>((done) =>
    canvas.toBlob(done, 'image/jpeg', quality),
  );
  if (!bytes) throw new Error('picture_not_encoded');
  return { uri: URL.createObjectURL(bytes), width, height };
}

/** Encodes a picture anew, at another size when one is given, into a temporary file. */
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
