import { useEffect, useState } from 'react';
import type { MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';

/** Time for what has waited to leave, once the connection is back or the app has started. */
const DEPARTURE_MS = 3_000;

/** What a message looks like that found no connection a moment ago. */
export const waiting = (message: MessageRecord): MessageRecord =>
  message.status === 'failed' ? { ...message, status: 'pending' } : message;

/**
 * A message that found no connection leaves by itself as soon as there is one. Until then it waits like any other
 * that is on its way: nothing has failed, and nothing is asked of the user.
 */
export function useShownMessage(message: MessageRecord): MessageRecord {
  const hasFailed = message.status === 'failed';
  const isOffline = useStore(({ online }) => hasFailed && !online);
  const [isWaiting, setWaiting] = useState(hasFailed);
  if (isOffline && !isWaiting) setWaiting(true);
  useEffect(() => {
    if (isOffline || !isWaiting) return undefined;
    const timer = setTimeout(() => setWaiting(false), DEPARTURE_MS);
    return () => clearTimeout(timer);
  }, [isOffline, isWaiting]);
  return isWaiting ? waiting(message) : message;
}
