import { lockAsync, OrientationLock } from 'expo-screen-orientation';
import { setStatusBarHidden } from 'expo-status-bar';

const turn = (lock: OrientationLock) => void lockAsync(lock).catch(() => undefined);

/** Turns the phone on its side, without the system's bar, until the function that it gives is called. */
export function fillScreen(_onLeft: () => void): () => void {
  turn(OrientationLock.LANDSCAPE);
  setStatusBarHidden(true, 'fade');
  return () => {
    setStatusBarHidden(false, 'fade');
    turn(OrientationLock.PORTRAIT_UP);
  };
}
