import { Platform } from 'react-native';
import { ageOf, dateNow } from '@/platform/time';
import { buildNumber } from '@/platform/updates';
import { API, SHARE } from '../api';
import { BRAND } from '../brand';
import { kvGet, kvSet } from '../db';
import { type AppUpdate, isDirect, NO_UPDATE, useUpdate } from './app-update';

const HOUR_MS = 3_600_000;

/** Describes the newest build that the public site offers for download. */
const MANIFEST = process.env.EXPO_PUBLIC_DOWNLOAD_MANIFEST_URL ?? `${SHARE}/download/android.json`;

const STORE_PAGE =
  process.env.EXPO_PUBLIC_STORE_URL ??
  `https://play.google.com/store/apps/details?id=${BRAND.package}`;

const isObject = (value: unknown): value is Record<string, unknown> =>
  typeof value === 'object' && value !== null;

const text = (value: unknown): string => (typeof value === 'string' ? value : '');

/** Returns the manifest's build if it is newer than the installed one, otherwise null. */
export function offeredDownload(manifest: unknown, installed: number): AppUpdate | null {
  if (!isObject(manifest)) return null;
  const { version, version_code: build, url, size_mb: size } = manifest;
  const isNewer = installed > 0 && typeof build === 'number' && build > installed;
  if (!isNewer || !text(url) || !text(version)) return null;
  return { version: text(version), url: text(url), size_mb: Number(size) || 0 };
}

/** Returns the store's version if the server calls the installed build too old, otherwise null. */
function offeredByStore(answer: unknown, installed: number): AppUpdate | null {
  const android = isObject(answer) ? answer.android : undefined;
  if (!isObject(android) || installed === 0 || !text(android.version)) return null;
  const isOld = typeof android.below === 'number' && installed < android.below;
  return isOld ? { version: text(android.version), url: STORE_PAGE, size_mb: 0 } : null;
}

/** Bypasses caches. */
async function fetchFresh(url: string): Promise<unknown> {
  const response = await fetch(url, { headers: { 'cache-control': 'no-cache' } });
  if (!response.ok) throw new Error(`update_check_${response.status}`);
  return response.json();
}

/** Stores the start of a check; returns false if the last one was too recent. */
function isDue(key: string, pause: number): boolean {
  if (ageOf(kvGet<number>(key) ?? 0) < pause) return false;
  kvSet(key, dateNow());
  return true;
}

const isUpdateKnown = () => useUpdate.getState().version !== null;

async function checkDownload(): Promise<void> {
  if (!isDue('update_checked_at', isUpdateKnown() ? 3 * HOUR_MS : 0)) return;
  const offer = offeredDownload(await fetchFresh(MANIFEST), buildNumber());
  if (offer) useUpdate.setState(offer);
}

export async function checkStoreUpdate(): Promise<void> {
  if (!isDue('store_update_checked_at', HOUR_MS / 2)) return;
  const offer = offeredByStore(await fetchFresh(`${API}/app/store-update`), buildNumber());
  if (offer || isUpdateKnown()) useUpdate.setState(offer ?? NO_UPDATE);
}

/** Looks for a newer build of the app. Only Android has such builds. Errors are ignored. */
export async function checkDirectUpdate(): Promise<void> {
  if (Platform.OS !== 'android') return;
  await (isDirect ? checkDownload() : checkStoreUpdate()).catch(() => undefined);
}
