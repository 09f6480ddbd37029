import { requireOptionalNativeModule } from 'expo';
import { Directory, File, Paths } from 'expo-file-system';
import { Image } from 'expo-image';
import {
  ImageManipulator,
  type ImageManipulatorContext,
  SaveFormat,
  type SaveOptions,
} from 'expo-image-manipulator';
import type { Picture, PictureSize } from './pictures';
import { dateNow } from './time';

export type { Picture, PictureSize };

/** The names of this run's pictures. File dates are misleading if the clock was set back. */
const made = new Set<string>();

async function save(work: ImageManipulatorContext, format: SaveOptions): Promise<Picture> {
  const image = await work.renderAsync();
  try {
    const { uri, width, height } = await image.saveAsync(format);
    made.add(uri.slice(uri.lastIndexOf('/') + 1));
    return { uri, width, height };
  } finally {
    image.release(); // a photo takes 50 MB of memory until then
    work.release();
  }
}

/** Encodes a picture again into a temporary file, resized if `size` is given. */
export function saveAsJpeg(uri: string, quality: number, size?: PictureSize): Promise<Picture> {
  const work = ImageManipulator.manipulate(uri);
  if (size) work.resize(size);
  return save(work, { compress: quality, format: SaveFormat.JPEG });
}

/**
 * Saves the middle of a picture as a small square in a temporary file: as a JPEG if a quality is
 * given, otherwise as a PNG, which keeps transparency.
 */
export function saveAsSquare(
  { uri, width, height }: Picture,
  side: number,
  quality?: number,
): Promise<Picture> {
  const work = ImageManipulator.manipulate(uri);
  const edge = Math.min(width, height);
  if (width !== height) {
    const [originX, originY] = [(width - edge) / 2, (height - edge) / 2];
    work.crop({ originX, originY, width: edge, height: edge });
  }
  work.resize({ width: side, height: side });
  return save(
    work,
    quality === undefined
      ? { format: SaveFormat.PNG }
      : { compress: quality, format: SaveFormat.JPEG },
  );
}

const startOfRun = dateNow();

/** Named after the libraries that create them. */
type Folder = 'ImagePicker' | 'ImageManipulator';

function filesIn(name: Folder): File[] {
  const folder = new Directory(Paths.cache, name);
  return folder.exists ? folder.list().filter((entry) => entry instanceof File) : [];
}

const isOfEarlierRun = (file: File) => (file.info().modificationTime ?? 0) < startOfRun;

/** The names of picked or taken pictures that are still in the cache. */
export const pickedPictures = (): string[] => filesIn('ImagePicker').map(({ name }) => name);

/**
 * The photo that the user took after Android had closed the app behind the camera. `before` lists
 * the files from before the camera opened. Some cameras also leave discarded photos, so the camera
 * must have returned a result.
 */
export async function lostPhoto(before: readonly string[]): Promise<Picture | null> {
  const start = requireOptionalNativeModule<{ hasResult: () => boolean }>('PhoneStart');
  if (!start?.hasResult()) return null;
  const taken = filesIn('ImagePicker').find(
    (file) => !before.includes(file.name) && file.size > 0 && isOfEarlierRun(file),
  );
  return taken ? saveAsJpeg(taken.uri, 1) : null;
}

/** Deletes picked pictures, and copies made of them, that earlier runs have left. */
export async function deleteStrayPictures(isNeeded: (name: string) => boolean): Promise<void> {
  for (const file of [...filesIn('ImagePicker'), ...filesIn('ImageManipulator')]) {
    if (isOfEarlierRun(file) && !made.has(file.name) && !isNeeded(file.name)) file.delete();
  }
}

/** Clears the caches of all pictures that were shown, such as avatars and link previews. */
export const forgetShownPictures = (): Promise<unknown> =>
  Promise.all([Image.clearMemoryCache(), Image.clearDiskCache()]);
