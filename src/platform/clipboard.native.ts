import { getStringAsync, setStringAsync } from 'expo-clipboard';

/** The text on the clipboard. The device may ask the user first, who may refuse. */
export const readClipboard = (): Promise<string> => getStringAsync();

/** Puts a text on the clipboard. */
export async function copyText(text: string): Promise<void> {
  if ((await setStringAsync(text)) === false) throw new Error('not_copied');
}
