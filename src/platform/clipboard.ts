import { getStringAsync, setStringAsync } from 'expo-clipboard';

/** The text on the clipboard. The browser may ask the user first, who may refuse. */
export const readClipboard = (): Promise<string> => getStringAsync();

/**
 * Puts a text on the clipboard. Some browsers copy from a field of their own: restores the focus.
 */
export async function copyText(text: string): Promise<void> {
  const before = document.activeElement;
  const isCopied = await setStringAsync(text);
  if (before instanceof HTMLElement && before.isConnected) before.focus({ preventScroll: true });
  if (!isCopied) throw new Error('not_copied');
}
