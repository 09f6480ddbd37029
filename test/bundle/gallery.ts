/** A phone's pictures, as the native halves of the libraries for them hand them out. */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import type { ImagePickerOptions } from 'expo-image-picker';
import files from '../file-system';
import { imageManipulator } from '../pictures';

const FOLDER = `${files.cacheDirectory}ImagePicker/`;

/** A file as test/pictures.ts has them: it holds its size. */
function photo(name: string) {
  const uri = `${FOLDER}${name}.jpg`;
  fs.mkdirSync(fileURLToPath(FOLDER), { recursive: true });
  fs.writeFileSync(fileURLToPath(uri), '1200x1600');
  return uri;
}

const answer = (uris: string[]) => ({
  canceled: false,
  assets: uris.map((uri) => ({ uri, type: 'image', width: 1200, height: 1600 })),
});

export class Gallery {
  /** Where the camera has put a photo whose app was closed meanwhile. */
  taken: string | null = null;

  readonly picker = {
    requestCameraPermissionsAsync: async () => ({ granted: true }),
    /** Android closes the app as the camera opens. */
    launchCameraAsync: () => {
      this.taken = photo('taken');
      return new Promise(() => {});
    },
    /** The user has tapped the younger photo first; it lies behind the older one. */
    launchImageLibraryAsync: async ({ orderedSelection }: ImagePickerOptions) =>
      answer((orderedSelection ? ['younger', 'older'] : ['older', 'younger']).map(photo)),
    getPendingResultAsync: async () => {
      if (!this.taken) return null;
      const copy = `${FOLDER}copy.jpg`;
      fs.copyFileSync(fileURLToPath(this.taken), fileURLToPath(copy));
      this.taken = null;
      return answer([copy]);
    },
  };

  readonly manipulator = imageManipulator.ImageManipulator;

  /** A video that was filmed upright: its pictures lie, with a note to turn them. */
  readonly compressor = {
    getVideoMetaData: async () => ({ width: 1920, height: 1080, duration: 7 }),
  };
  readonly thumbnails = {
    getThumbnail: async () => ({ uri: photo('frame'), width: 1080, height: 1920 }),
  };
}
