import { reloadAppAsync } from 'expo';

export const canReload = (): Promise<boolean> => Promise.resolve(true);

/** Starts the app's code afresh. The reason shows up in the platform's logs. */
export const reloadApp = (reason: string): Promise<void> => reloadAppAsync(reason);
