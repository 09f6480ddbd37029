import { useEffect } from 'react';
import { create } from 'zustand';
import { steadyNow } from '@/platform/time';
import { ask } from '../ask';
import { useFeature } from '../features';
import type { AdsInfoRecord } from '../records';
import { atSignOut } from '../store/session/session-memory';

const FRESH_MS = 600_000;

interface Known {
  info: AdsInfoRecord | null;
  at: number;
}

const useKnown = create<Known>(() => ({ info: null, at: 0 }));
atSignOut(() => useKnown.setState({ info: null, at: 0 }));

/** "No advertisements" is never cached: the next screen asks again. */
const isFresh = ({ info, at }: Known): boolean => !!info?.enabled && steadyNow() - at < FRESH_MS;

/** Whether the platform has advertisements, and what they pay; null while unknown. */
export function useAdsInfo(): AdsInfoRecord | null {
  const isOn = useFeature('ads');
  const info = useKnown((known) => known.info);
  useEffect(() => {
    if (!isOn || isFresh(useKnown.getState())) return;
    ask('GET /ads/info').then(
      (answer) => answer && useKnown.setState({ info: answer, at: steadyNow() }),
      () => undefined, // the screen works without them
    );
  }, [isOn]);
  return isOn ? info : null;
}
