/*
 * Fetches script updates with expo-updates and reads the installed build's version. A finished
 * download shows up in `useDownloadedUpdate`, and `reopenWithUpdate` then restarts the app's
 * script to apply it.
 */
import { nativeApplicationVersion, nativeBuildVersion } from 'expo-application';
import * as Updates from 'expo-updates';
import type { DownloadedUpdate } from './updates';

export type { DownloadedUpdate };

export const updateChannel: string | null = Updates.isEnabled ? Updates.channel : null;

export async function downloadUpdate(): Promise<void> {
  const offer = await Updates.checkForUpdateAsync();
  if (offer.isAvailable || offer.isRollBackToEmbedded) await Updates.fetchUpdateAsync();
}

export function useDownloadedUpdate(): DownloadedUpdate | null {
  const { isUpdatePending, downloadedUpdate } = Updates.useUpdates();
  // A pending rollback to the embedded build has no update id, so it gives null here.
  if (!isUpdatePending || !downloadedUpdate?.updateId) return null;
  const { updateId: id, manifest } = downloadedUpdate;
  const extra = 'extra' in manifest ? (manifest.extra as { critical?: unknown }) : undefined;
  return { id, isCritical: extra?.critical === true };
}

export const reopenWithUpdate = (): Promise<void> => Updates.reloadAsync();

export function buildNumber(): number {
  // A missing version becomes 0, and text such as "1.2.3" becomes NaN, which fails the comparison
  // and also gives 0.
  const number = Number(nativeBuildVersion);
  return number > 0 ? number : 0;
}

export const appVersion = (): string => nativeApplicationVersion ?? '';
