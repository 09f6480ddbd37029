/** A phone's pictures, as the native halves of the libraries for them hand them out. */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { ImagePickerOptions } from 'expo-image-picker';
import files from '../file-system';
import { imageManipulator } from '../pictures';

const FOLDER = `${files.cacheDirectory}ImagePicker/`;

/** That of no other picture here. */
export const CAMERA_WIDTH = 900;

/** A file as test/pictures.ts has them: it holds its size. */
function photo(name: string, size = '1200x1600') {
  const uri = `${FOLDER}${name}.jpg`;
  fs.mkdirSync(fileURLToPath(FOLDER), { recursive: true });
  fs.writeFileSync(fileURLToPath(uri), size);
  return uri;
}

const answer = (uris: string[]) => ({
  canceled: false,
  assets: uris.map((uri) => ({ uri, type: 'image', width: 1200, height: 1600 })),
});

export class Gallery {
  /** The app was started by the camera's answer to it. */
  hasAnswered = false;
  #photos = 0;

  readonly picker = {
    requestCameraPermissionsAsync: async () => ({ granted: true }),
    /** Android closes the app as the camera opens: an empty file waits for the photo. */
    launchCameraAsync: () => {
      this.#photos += 1;
      photo(`camera-${this.#photos}`, '');
      return new Promise(() => {});
    },
    /** The user has tapped the younger photo first; it lies behind the older one. */
    launchImageLibraryAsync: async ({ orderedSelection }: ImagePickerOptions) =>
      answer(
        (orderedSelection ? ['younger', 'older'] : ['older', 'younger']).map((name) => photo(name)),
      ),
    /** What the camera was opened for is noted as the app closes by itself, and so never here. */
    getPendingResultAsync: async () => null,
  };

  /** The user takes a photo, and keeps it or not: this camera leaves it there either way. */
  takePhoto(isKept: boolean) {
    photo(`camera-${this.#photos}`, `${CAMERA_WIDTH}x1200`);
    this.hasAnswered = isKept;
  }

  readonly manipulator = imageManipulator.ImageManipulator;

  /** A video that was filmed upright: its pictures lie, with a note to turn them. */
  readonly compressor = {
    getVideoMetaData: async () => ({ width: 1920, height: 1080, duration: 7 }),
  };
  readonly thumbnails = {
    getThumbnail: async () => ({ uri: photo('frame'), width: 1080, height: 1920 }),
  };
}
