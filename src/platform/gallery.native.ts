import { Platform } from 'react-native';

/** From Android 13 on an app may add to the gallery without asking. */
const FREE_SINCE = 33;

/** Asks the user where that is needed. */
export async function mayUseGallery(): Promise<boolean> {
  if (Platform.OS === 'android' && Platform.Version >= FREE_SINCE) return true;
  const { requestPermissionsAsync } = await import('expo-media-library');
  return (await requestPermissionsAsync(true)).granted;
}

export async function saveToGallery(uri: string): Promise<void> {
  const { Asset } = await import('expo-media-library');
  await Asset.create(uri);
}
