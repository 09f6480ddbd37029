/** The page is always the newest build: it comes from the server with each visit. */
export interface DownloadedUpdate {
  id: string;
  /** The app should be reopened soon. */
  isCritical: boolean;
}

/** The channel from which this build gets script updates; null without one. */
export const updateChannel: string | null = null;

/** Downloads the channel's newest update, which applies at the next start. */
export const downloadUpdate = async (): Promise<void> => undefined;

/** The downloaded update that isn't applied yet. */
export const useDownloadedUpdate = (): DownloadedUpdate | null => null;

export const reopenWithUpdate = async (): Promise<void> => undefined;

/** The number of the installed build, which grows with each; 0 when there is none. */
export const buildNumber = (): number => 0;

/** The installed build's version name; '' without one. */
export const appVersion = (): string => '';
