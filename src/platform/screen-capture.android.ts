import { requireNativeModule } from 'expo';

/** Our own: the library would have the system tell everybody that the app has noticed their screenshot. */
const screen = requireNativeModule<{ setSecretAsync: (isSecret: boolean) => Promise<void> }>(
  'PhoneSecretScreen',
);

const keys = new Set<string>();

/** A device that can't do it goes on without. */
const update = () => screen.setSecretAsync(keys.size > 0).catch(() => undefined);

/** No pictures of the screen while any key is held. */
export function preventCapture(key: string): void {
  keys.add(key);
  void update();
}

export function allowCapture(key: string): void {
  keys.delete(key);
  void update();
}
