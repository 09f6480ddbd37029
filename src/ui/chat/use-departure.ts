import { useEffect, useState } from 'react';
import { useStore } from '@/lib/store';

/** Time for what has waited to leave, once the connection is back or the app has started. */
const DEPARTURE_MS = 3_000;

/**
 * Whether messages that found no connection are about to leave by themselves. Until they have tried, they look like
 * any others that are on their way: nothing has failed, and nothing is asked of the user.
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
