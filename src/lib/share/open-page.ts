import { Linking } from 'react-native';

/** Others have given these addresses: nothing but a page is opened, no call made and no other app started. */
export const isPage = (url: string): boolean => /^https?:\/\//i.test(url);

/** Opens it outside the app, and tells whether that went. */
export async function tryOpenPage(url: string): Promise<boolean> {
  if (!isPage(url)) return false;
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}

export const openPage = (url: string): void => void tryOpenPage(url);
