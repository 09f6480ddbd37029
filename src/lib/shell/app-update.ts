import { create } from 'zustand';
import { updateChannel } from '@/platform/updates';

/** How this build reached the phone: from the store, or downloaded from the public site. */
export const CHANNEL = updateChannel === 'android-direct' ? 'direct' : 'store';
export const isDirect = CHANNEL === 'direct';

/** Whether the app's scripts are updated without a new build. */
export const receivesUpdates =
  updateChannel === 'android-play' || updateChannel === 'android-direct';

export interface AppUpdate {
  /** The version to offer; null when no newer build is known. */
  version: string | null;
  url: string;
  /** 0 if unknown. */
  size_mb: number;
}

export const NO_UPDATE: AppUpdate = { version: null, url: '', size_mb: 0 };

/** The newer build that a check has found. */
export const useUpdate = create<AppUpdate>()(() => NO_UPDATE);
