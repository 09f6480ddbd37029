import { Linking } from 'react-native';

/** The app's own page in the device's settings. */
export const openSystemSettings: (() => Promise<void>) | null = () => Linking.openSettings();
