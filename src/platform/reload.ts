import { reloadAppAsync } from 'expo';

/** Starts the app's code afresh. The reason shows up in the platform's logs. */
export const reloadApp = (reason: string): Promise<void> => reloadAppAsync(reason);
