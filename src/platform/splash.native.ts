import { hideAsync, preventAutoHideAsync } from 'expo-splash-screen';

/** Keeps the splash screen until it is hidden; to be called before anything is drawn. */
export const keepSplash = (): void => void preventAutoHideAsync().catch(() => undefined);

export const hideSplash = (): void => void hideAsync().catch(() => undefined);
