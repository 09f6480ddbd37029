import { downloadToPlay } from './download';
import { saveToDownloads } from './share-sheet';

/**
 * Saves a file under its name. The page never opens one: what somebody has sent would run as a part of the app,
 * with the user's session within reach.
 */
export async function handOver(url: string, name: string): Promise<void> {
  const address = await downloadToPlay(url, '', name);
  try {
    await saveToDownloads(address, name);
  } finally {
    URL.revokeObjectURL(address);
  }
}
