import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

/** Keeps the splash screen until `hideSplash`. Call it before the first render. */
export const keepSplash = (): void => void preventAutoHideAsync().catch(() => undefined);

export const hideSplash = (): void => void hideAsync().catch(() => undefined);
