import { requireOptionalNativeModule } from 'expo';
import { AppRegistry } from 'react-native';

// Android's timers stand still behind other apps unless a task runs. This one does nothing: the phone's side starts it
// and ends it.
AppRegistry.registerHeadlessTask('Timers', () => () => new Promise(() => undefined));

const phone = requireOptionalNativeModule<{ goOnForAsync: (ms: number) => Promise<unknown> }>(
  'PhoneTimers',
);

/** Lets timers go on for so long although the app is being left. iOS gives it a moment by itself. */
export const keepTimers = (ms: number): void => {
  phone?.goOnForAsync(ms).catch(() => undefined); // they follow when the user is back
};
