import {
  launchCameraAsync,
  launchImageLibraryAsync,
  requestCameraPermissionsAsync,
} from 'expo-image-picker';
import type { Picture } from './pictures';

/** The photos that the user chooses, in that order; none when the choice was given up. */
export async function pickPhotos(most: number): Promise<Picture[]> {
  const { assets } = await launchImageLibraryAsync({
    mediaTypes: ['images'],
    quality: 1,
    allowsMultipleSelection: most > 1,
    selectionLimit: most,
  });
  return (assets ?? []).slice(0, most); // the page's file dialog knows no limit
}

/** Null when the user doesn't let the app use the camera. */
export async function takePhoto(): Promise<Picture[] | null> {
  const { granted } = await requestCameraPermissionsAsync();
  if (!granted) return null;
  const { assets } = await launchCameraAsync({ mediaTypes: ['images'], quality: 1 });
  return assets ?? [];
}
