import { NavigationBar } from 'expo-navigation-bar';
import { lockAsync, OrientationLock } from 'expo-screen-orientation';
import { setStatusBarHidden } from 'expo-status-bar';
import { Platform } from 'react-native';

const turn = (lock: OrientationLock) => void lockAsync(lock).catch(() => undefined);

function hideBars(hidden: boolean): void {
  setStatusBarHidden(hidden, 'fade');
  if (Platform.OS === 'android') NavigationBar.setHidden(hidden);
}

/** Switches to landscape without system bars, until the returned function is called. */
export function fillScreen(_onLeft: () => void): () => void {
  turn(OrientationLock.LANDSCAPE);
  hideBars(true);
  return () => {
    hideBars(false);
    turn(OrientationLock.PORTRAIT_UP);
  };
}
