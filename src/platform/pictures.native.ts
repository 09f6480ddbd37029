import { ImageManipulator, SaveFormat } from 'expo-image-manipulator';
import type { Picture, PictureSize } from './pictures';

export type { Picture, PictureSize };

/** Encodes a picture anew, at another size when one is given, into a temporary file. */
export async function saveAsJpeg(
  uri: string,
  quality: number,
  size?: PictureSize,
): Promise<Picture> {
  const work = ImageManipulator.manipulate(uri);
  if (size) work.resize(size);
  const image = await work.renderAsync();
  try {
    const { width, height, ...saved } = await image.saveAsync({
      compress: quality,
      format: SaveFormat.JPEG,
    });
    return { uri: saved.uri, width, height };
  } finally {
    image.release(); // a photo takes 50 MB of memory until then
    work.release();
  }
}
