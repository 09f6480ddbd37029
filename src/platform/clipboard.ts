import { getStringAsync } from 'expo-clipboard';

/** What was copied last, as text. The device may ask its owner first, who may refuse. */
export const readClipboard = (): Promise<string> => getStringAsync();
