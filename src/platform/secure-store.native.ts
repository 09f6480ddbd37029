import * as SecureStore from 'expo-secure-store';

/** "unlocked here": readable only while the device is unlocked, and only on this device. */
export type SecretAccess = 'default' | 'unlocked here';

const options = (access: SecretAccess) =>
  access === 'default' ? {} : { keychainAccessible: SecureStore.WHEN_UNLOCKED_THIS_DEVICE_ONLY };

export const readSecret = (
  name: string,
  access: SecretAccess = 'default',
): Promise<string | null> => SecureStore.getItemAsync(name, options(access));

export const writeSecret = (
  name: string,
  value: string,
  access: SecretAccess = 'default',
): Promise<void> => SecureStore.setItemAsync(name, value, options(access));

/** Needed only where several tabs share a storage. */
export const secretMark = (_name: string): Promise<string | null | undefined> =>
  Promise.resolve(undefined);

/** On phones, no other tab could have replaced the secret. */
export async function deleteOwnSecret(name: string, _value: string): Promise<boolean> {
  await deleteSecret(name);
  return true;
}

export const deleteSecret = (name: string, access: SecretAccess = 'default'): Promise<void> =>
  SecureStore.deleteItemAsync(name, options(access));
