/** The space that media take on this device. Messages are neither counted nor cleared. */
import { clearViewedMediaCache, viewedMediaSize } from '@/lib/media-cache';
import { sharedFolder } from '@/lib/share/folder';
import { deleteFolder, folderSize } from '@/platform/files';
import { forgetShownPictures } from '@/platform/pictures';

/** In bytes. */
export interface StorageSizes {
  /** Public media that were viewed. */
  viewed: number;
  /** Copies for other apps. */
  shared: number;
}

export async function measureStorage(): Promise<StorageSizes> {
  try {
    return { shared: await folderSize(sharedFolder()), viewed: await viewedMediaSize() };
  } catch {
    return { shared: 0, viewed: 0 };
  }
}

export async function clearStorage(): Promise<void> {
  await deleteFolder(sharedFolder());
  if (!(await clearViewedMediaCache())) throw new Error('cache_clear_failed');
  await forgetShownPictures();
}
