import { Linking } from 'react-native';

/** Others have given these addresses: nothing but a page is opened, no call made and no other app started. */
export const isPage = (url: string): boolean => /^https?:\/\//i.test(url);

/** Opens it outside the app. */
export function openPage(url: string): void {
  if (isPage(url)) void Linking.openURL(url).catch(() => undefined);
}
