/*
 * Gets the proof function from a native module and the permission from Android. Neither function
 * calls the other, so a granted permission doesn't mean that there is a proof.
 */
import { requireOptionalNativeModule } from 'expo';
import { type Permission, PermissionsAndroid, Platform } from 'react-native';
import type { NetworkProof } from './local-network';

const ACCESS = 'android.permission.ACCESS_LOCAL_NETWORK' as Permission;
/** The first Android version that requires this permission. */
const ASKS_FROM = 37;

/** Null in builds without the native module. */
export function networkProof(): NetworkProof | null {
  const lan = requireOptionalNativeModule<{ prove: NetworkProof }>('KelvorLan');
  return lan && ((address, port, challenge) => lan.prove(address, port, challenge));
}

export async function mayUseNetwork(): Promise<boolean> {
  // Version 36 returns true without a question; 37 goes on to the check.
  if (Platform.OS !== 'android' || Platform.Version < ASKS_FROM) return true;
  if (await PermissionsAndroid.check(ACCESS)) return true;
  return (await PermissionsAndroid.request(ACCESS)) === PermissionsAndroid.RESULTS.GRANTED;
}
