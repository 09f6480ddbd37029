import { getDocumentAsync } from 'expo-document-picker';
import { addressOfPicked } from './files';

export interface PickedFile {
  uri: string;
  name: string;
  mimeType?: string;
  size?: number;
}

/** The file that the user chooses; null when the choice was given up. */
export async function pickDocument(): Promise<PickedFile | null> {
  const { assets } = await getDocumentAsync({
    copyToCacheDirectory: true,
    base64: false, // the page would read the whole file into a text
  });
  const [asset] = assets ?? [];
  if (!asset) return null;
  const { name, mimeType, size } = asset;
  return { uri: addressOfPicked(asset), name, mimeType, size };
}
