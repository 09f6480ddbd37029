import { getStringAsync, setStringAsync } from 'expo-clipboard';

/** What was copied last, as text. The device may ask its owner first, who may refuse. */
export const readClipboard = (): Promise<string> => getStringAsync();

/** Puts a text on the clipboard. */
export async function copyText(text: string): Promise<void> {
  if ((await setStringAsync(text)) === false) throw new Error('not_copied');
}
