import { requireNativeModule } from 'expo';

/** Our own module: the library would make Android tell users that the app detects screenshots. */
const screen = requireNativeModule<{ setSecretAsync: (isSecret: boolean) => Promise<void> }>(
  'PhoneSecretScreen',
);

const keys = new Set<string>();

/** Does nothing on devices that can't block screenshots. */
const update = () => screen.setSecretAsync(keys.size > 0).catch(() => undefined);

/** Blocks screenshots while any key is held. */
export function preventCapture(key: string): void {
  keys.add(key);
  void update();
}

export function allowCapture(key: string): void {
  keys.delete(key);
  void update();
}
