import { getDocumentAsync } from 'expo-document-picker';
import type { PickedFile } from './document-picker';

export type { PickedFile };

/** The file that the user chooses; null when the choice was given up. */
export async function pickDocument(): Promise<PickedFile | null> {
  const { assets } = await getDocumentAsync({ copyToCacheDirectory: true });
  return assets?.[0] ?? null;
}
