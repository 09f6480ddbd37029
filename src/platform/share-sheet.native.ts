/*
 * Hands files and texts to the phone's share sheet. `shareText` ignores the sheet's result, so it
 * returns 'sheet' even if the user dismisses it.
 */
import { isAvailableAsync, shareAsync } from 'expo-sharing';
import { Share } from 'react-native';
import type { SharedFile } from './share-sheet';

export type { SharedFile };

export const canShareFiles = isAvailableAsync;

export const shareFile = ({ uri, mime, title }: SharedFile): Promise<void> =>
  shareAsync(uri, { mimeType: mime, dialogTitle: title });

export async function shareText(text: string): Promise<'sheet' | 'clipboard'> {
  await Share.share({ message: text });
  return 'sheet';
}
