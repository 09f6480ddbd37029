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
 * The photos that the user chooses, in that order; empty if they cancel. The page's file dialog
 * can't limit the number, so it may return more than `most`.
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

/** A photo that the user crops to a square, where the device offers that; null if they cancel. */
export async function pickSquarePhoto(): Promise<Picture | null> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    quality: 1,
    allowsEditing: true,
    aspect: [1, 1],
  });
  return assets?.[0] ? pictureOf(assets[0]) : null;
}

/** Null if the user denies the camera. */
export async function takePhoto(): Promise<Picture[] | null> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) return null;
  const { assets } = await launchCameraAsync({ mediaTypes: ['images'], quality: 1 });
  return (assets ?? []).map(pictureOf);
}

/**
 * Photos that the user chose after Android had closed the app. `before` lists older picked files.
 */
export async function lostPhotos(before: readonly string[]): Promise<Picture[]> {
  const result = await getPendingResultAsync(); // Android has usually lost this result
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

/** In the page, durations are in seconds, and infinite for a recording without a length. */
function milliseconds(duration: number | null | undefined): number | undefined {
  const length = (duration ?? 0) * (Platform.OS === 'web' ? 1000 : 1);
  return Number.isFinite(length) && length > 0 ? length : undefined;
}

/** The video that the user chooses, unchanged; null if they cancel. */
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
