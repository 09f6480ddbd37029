import { Platform } from 'react-native';

/** Android 13 and later let apps add to the gallery without permission. */
const FREE_SINCE = 33;

/** Asks the user if needed. */
export async function mayUseGallery(): Promise<boolean> {
  if (Platform.OS === 'android' && Platform.Version >= FREE_SINCE) return true;
  const { requestPermissionsAsync } = await import('expo-media-library');
  return (await requestPermissionsAsync(true)).granted;
}

export async function saveToGallery(uri: string): Promise<void> {
  const { Asset } = await import('expo-media-library');
  await Asset.create(uri);
}
