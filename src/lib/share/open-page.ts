import { Linking } from 'react-native';

/** These URLs come from other users: only web pages are opened, no calls and no other apps. */
export const isPage = (url: string): boolean => /^https?:\/\//i.test(url);

/** Opens a page outside the app; returns whether that worked. */
export async function tryOpenPage(url: string): Promise<boolean> {
  if (!isPage(url)) return false;
  return Linking.openURL(url).then(
    () => true,
    () => false,
  );
}

export const openPage = (url: string): void => void tryOpenPage(url);
