import { reloadAppAsync } from 'expo';

export const canReload = (): Promise<boolean> => Promise.resolve(true);

/** A phone has all of the app's code. */
export const isOutdated = (): Promise<boolean> => Promise.resolve(false);
export const reloadPage = (_isKept: (text: string) => boolean): void => undefined;

/** Restarts the app's code. The reason appears in the platform's logs. */
export const reloadApp = (reason: string): Promise<void> => reloadAppAsync(reason);
