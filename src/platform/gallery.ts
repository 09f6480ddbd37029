import { saveToDownloads } from './share-sheet';

/** The page has no gallery: what is saved goes to the browser's downloads, and nobody has to be asked. */
export const mayUseGallery = async (): Promise<boolean> => true;

export const saveToGallery = (uri: string): Promise<void> => saveToDownloads(uri);
