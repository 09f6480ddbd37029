import { useEffect, useEffectEvent } from 'react';
import type { HubEventRecord } from '@/lib/records';
import { hubListeners } from '@/lib/store';
import { useScreenFocus } from '../kit';

/** Hears what the server tells the account beside the chats, while the screen is in front. */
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

/** For what says that a wish to join waits: it loads again once the team has declined one. */
export const useDeclined = (reload: () => void): void =>
  useHubEvents(({ type }) => {
    if (type === 'declined') reload();
  });
