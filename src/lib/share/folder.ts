import { cacheFolder } from '@/platform/files';

/** Holds copies of attachments for other apps. */
export const sharedFolder = (): string => `${cacheFolder()}shared/`;
