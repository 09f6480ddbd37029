import {
  getPendingResultAsync,
  type ImagePickerAsset,
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
  VideoExportPreset,
} from 'expo-image-picker';
import { Platform } from 'react-native';
import { addressOfPicked } from './files';
import { lostPhoto, type Picture } from './pictures';

const pictureOf = ({ uri, file, width, height }: ImagePickerAsset): Picture => ({
  uri: addressOfPicked({ uri, file }),
  width,
  height,
});

/**
 * The photos that the user chooses, in that order; none when the choice was given up. The page's file dialog knows no
 * limit above one: it may give more than `most`.
 */
export async function pickPhotos(most: number): Promise<Picture[]> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    quality: 1,
    allowsMultipleSelection: most > 1,
    orderedSelection: true,
    selectionLimit: most,
  });
  return (assets ?? []).map(pictureOf);
}

/** A photo that the user has cut to a square, where the device lets them; null when the choice was given up. */
export async function pickSquarePhoto(): Promise<Picture | null> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    quality: 1,
    allowsEditing: true,
    aspect: [1, 1],
  });
  return assets?.[0] ? pictureOf(assets[0]) : null;
}

/** Null when the user doesn't let the app use the camera. */
export async function takePhoto(): Promise<Picture[] | null> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) return null;
  const { assets } = await launchCameraAsync({ mediaTypes: ['images'], quality: 1 });
  return (assets ?? []).map(pictureOf);
}

/** What the user has chosen while Android had closed the app. `before` names the pictures that lay here until then. */
export async function lostPhotos(before: readonly string[]): Promise<Picture[]> {
  const result = await getPendingResultAsync(); // of which Android's half mostly knows nothing any more
  const assets = result && 'assets' in result ? result.assets : null;
  if (assets) return assets.filter(({ type }) => type !== 'video').map(pictureOf);
  const photo = await lostPhoto(before);
  return photo ? [photo] : [];
}

export interface PickedVideo {
  uri: string;
  /** 0 when unknown, as for a video picked as a document. */
  width: number;
  height: number;
  /** Milliseconds. */
  duration?: number;
  fileSize?: number;
  fileName?: string;
  mimeType?: string;
}

/** The page counts in seconds, and without end where a recording doesn't say how long it is. */
function milliseconds(duration: number | null | undefined): number | undefined {
  const length = (duration ?? 0) * (Platform.OS === 'web' ? 1000 : 1);
  return Number.isFinite(length) && length > 0 ? length : undefined;
}

/** The video that the user chooses, as it is; null when the choice was given up. */
export async function pickVideo(): Promise<PickedVideo | null> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['videos'],
    quality: 1,
    videoExportPreset: VideoExportPreset.Passthrough,
  });
  const [asset] = assets ?? [];
  if (!asset) return null;
  const { duration, fileSize, fileName, mimeType } = asset;
  return {
    ...pictureOf(asset),
    duration: milliseconds(duration),
    fileSize: fileSize ?? undefined,
    fileName: fileName ?? undefined,
    mimeType: mimeType ?? undefined,
  };
}
