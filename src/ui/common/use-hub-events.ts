import { useEffect, useEffectEvent } from 'react';
import type { HubEventRecord } from '@/lib/records';
import { hubListeners } from '@/lib/store';
import { useScreenFocus } from '../kit';

/** Receives the account's socket events while the screen is focused. */
export function useHubEvents(hear: (event: HubEventRecord) => void): void {
  const isInFront = useScreenFocus();
  const hearNow = useEffectEvent(hear);
  useEffect(() => {
    if (!isInFront) return undefined;
    const listener = (event: HubEventRecord) => hearNow(event);
    hubListeners.add(listener);
    return () => void hubListeners.delete(listener);
  }, [isInFront]);
}

/** Reloads a pending request to join once a team has declined one. */
export const useDeclined = (reload: () => void): void =>
  useHubEvents(({ type }) => {
    if (type === 'declined') reload();
  });
