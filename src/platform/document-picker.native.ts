import { getDocumentAsync } from 'expo-document-picker';
import type { PickedFile } from './document-picker';

export type { PickedFile };

/** The file that the user chooses; null if they cancel. */
export async function pickDocument(): Promise<PickedFile | null> {
  const { assets } = await getDocumentAsync({ copyToCacheDirectory: true });
  return assets?.[0] ?? null;
}
