import { useEffect, useEffectEvent, useRef } from 'react';
import { AppState } from 'react-native';
import { fetchBilling } from '@/lib/brand-api';
import type { BrandDetailsRecord } from '@/lib/records';
import { useLoad, useScreenFocus } from '../kit';

/** A payment made outside the app is booked a moment after the user returns, so it loads again. */
const AFTER_RETURN_MS = [0, 3_000, 8_000];

function useReturns(act: () => void): void {
  const isInFront = useScreenFocus();
  const returned = useEffectEvent(act);
  useEffect(() => {
    if (!isInFront) return undefined;
    let timers: ReturnType<typeof setTimeout>[] = [];
    const stop = () => timers.forEach(clearTimeout);
    const listener = AppState.addEventListener('change', (next) => {
      if (next !== 'active') return;
      stop();
      timers = AFTER_RETURN_MS.map((ms) => setTimeout(() => returned(), ms));
    });
    return () => {
      listener.remove();
      stop();
    };
  }, [isInFront]);
}

/** The company's money. Loads again with the company's details. */
export function useBilling(details: BrandDetailsRecord) {
  const { id } = details.brand;
  const { loaded, reload, show } = useLoad(id, () => fetchBilling(id));
  const loadedFor = useRef(details);
  useEffect(() => {
    if (loadedFor.current === details) return;
    loadedFor.current = details;
    reload();
  }, [details, reload]);
  useReturns(reload);
  /** Loads again, and resolves when the new amounts are shown. */
  const refresh = () => fetchBilling(id).then(show, reload);
  return { loaded, reload, refresh };
}
