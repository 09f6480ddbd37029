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

/** That there are no advertisements is never taken for granted: the next one who wants to know asks again. */
const isFresh = ({ info, at }: Known): boolean => !!info?.enabled && steadyNow() - at < FRESH_MS;

/** Whether there are advertisements on the platform, and what they pay; null while that isn't known. */
export function useAdsInfo(): AdsInfoRecord | null {
  const isOn = useFeature('ads');
  const info = useKnown((known) => known.info);
  useEffect(() => {
    if (!isOn || isFresh(useKnown.getState())) return;
    ask('GET /ads/info').then(
      (answer) => answer && useKnown.setState({ info: answer, at: steadyNow() }),
      () => undefined, // nobody misses them
    );
  }, [isOn]);
  return isOn ? info : null;
}
