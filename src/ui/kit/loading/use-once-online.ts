import { useEffect, useEffectEvent } from 'react';
import { useStore } from '@/lib/store';

/** Retries what has failed as soon as there is a connection. */
export function useOnceOnline(hasFailed: boolean, again: () => void): void {
  const begin = useEffectEvent(again);
  useEffect(() => {
    if (!hasFailed) return undefined;
    return useStore.subscribe(({ online }, before) => {
      if (online && !before.online) begin();
    });
  }, [hasFailed]);
}
