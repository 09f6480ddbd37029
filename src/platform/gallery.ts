import { saveToDownloads } from './share-sheet';

/** The page has no gallery: files go to the browser's downloads, which needs no permission. */
export const mayUseGallery = async (): Promise<boolean> => true;

export const saveToGallery = (uri: string): Promise<void> => saveToDownloads(uri);
