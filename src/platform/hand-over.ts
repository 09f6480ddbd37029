import { downloadToPlay } from './download';
import { saveToDownloads } from './share-sheet';

/**
 * Saves a file under its name. The page never opens files: a received one would run as part of the
 * app and could read the session.
 */
export async function handOver(url: string, name: string): Promise<void> {
  const address = await downloadToPlay(url, '', name);
  try {
    await saveToDownloads(address, name);
  } finally {
    URL.revokeObjectURL(address);
  }
}
