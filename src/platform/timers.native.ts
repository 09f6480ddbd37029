import { requireOptionalNativeModule } from 'expo';
import { AppRegistry } from 'react-native';

// Android stops timers in the background unless a task runs. This task does nothing: the native
// module starts and ends it.
AppRegistry.registerHeadlessTask('Timers', () => () => new Promise(() => undefined));

const phone = requireOptionalNativeModule<{ goOnForAsync: (ms: number) => Promise<unknown> }>(
  'PhoneTimers',
);

/** Keeps timers running for `ms` after the user leaves the app. iOS allows a moment by itself. */
export const keepTimers = (ms: number): void => {
  phone?.goOnForAsync(ms).catch(() => undefined); // the timers run when the user is back
};
