/** A phone's pictures, as the native halves of the picture libraries return them. */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { ImagePickerOptions } from 'expo-image-picker';
import files from '../file-system';
import { imageManipulator } from '../pictures';

const FOLDER = `${files.cacheDirectory}ImagePicker/`;

/** No other picture here has this width. */
export const CAMERA_WIDTH = 900;

/** A file in the form of test/pictures.ts: it contains the picture's size. */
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
  /** Whether the camera's result has started the app. */
  hasAnswered = false;
  #photos = 0;

  readonly picker = {
    requestCameraPermissionsAsync: async () => ({ granted: true }),
    /** Android closes the app when the camera opens. An empty file waits for the photo. */
    launchCameraAsync: () => {
      this.#photos += 1;
      photo(`camera-${this.#photos}`, '');
      return new Promise(() => {});
    },
    /** The user has tapped the younger photo first; in the gallery it comes after the older one. */
    launchImageLibraryAsync: async ({ orderedSelection }: ImagePickerOptions) =>
      answer(
        (orderedSelection ? ['younger', 'older'] : ['older', 'younger']).map((name) => photo(name)),
      ),
    /** Null: Android keeps the camera's request only if it closes the app in order. */
    getPendingResultAsync: async () => null,
  };

  /** The user takes a photo and keeps it or not. This camera leaves the file either way. */
  takePhoto(isKept: boolean) {
    photo(`camera-${this.#photos}`, `${CAMERA_WIDTH}x1200`);
    this.hasAnswered = isKept;
  }

  readonly manipulator = imageManipulator.ImageManipulator;

  /** A video that was filmed upright: its frames are landscape, with a note to rotate them. */
  readonly compressor = {
    getVideoMetaData: async () => ({ width: 1920, height: 1080, duration: 7 }),
  };
  readonly thumbnails = {
    getThumbnail: async () => ({ uri: photo('frame'), width: 1080, height: 1920 }),
  };
}
