import { useEffect, useState } from 'react';
import { useStore } from '@/lib/store';

/** Time for unsent messages to leave after a reconnect or the app's start. */
const DEPARTURE_MS = 3_000;

/**
 * Whether unsent messages are about to be retried automatically. Until then they are shown as
 * pending, not as failed: the user has nothing to do.
 */
export function useDeparture(): boolean {
  const isOnline = useStore(({ online }) => online);
  const [isNear, setNear] = useState(() => performance.now() < DEPARTURE_MS);
  if (!isOnline && !isNear) setNear(true);
  useEffect(() => {
    if (!isOnline || !isNear) return undefined;
    const timer = setTimeout(() => setNear(false), DEPARTURE_MS);
    return () => clearTimeout(timer);
  }, [isOnline, isNear]);
  return isNear;
}
