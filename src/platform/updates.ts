/** The page is always the newest build: it comes from the server with each visit. */
export interface DownloadedUpdate {
  id: string;
  /** Wants the app to be reopened soon. */
  isCritical: boolean;
}

/** The channel that this build takes updates of the app's scripts from; null without one. */
export const updateChannel: string | null = null;

/** Fetches what the channel offers; it is applied when the app starts again. */
export const downloadUpdate = async (): Promise<void> => undefined;

/** The update that waits to be applied. */
export const useDownloadedUpdate = (): DownloadedUpdate | null => null;

export const reopenWithUpdate = async (): Promise<void> => undefined;

/** The number of the installed build, which grows with each; 0 when there is none. */
export const buildNumber = (): number => 0;

/** What people call the installed build; '' when it has no such name. */
export const appVersion = (): string => '';
