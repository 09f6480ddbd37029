import { useEffect, useEffectEvent } from 'react';
import { useStore } from '@/lib/store';

/** Does again what has failed, as soon as there is a connection: nobody needs to ask for it. */
export function useOnceOnline(hasFailed: boolean, again: () => void): void {
  const begin = useEffectEvent(again);
  useEffect(() => {
    if (!hasFailed) return undefined;
    return useStore.subscribe(({ online }, before) => {
      if (online && !before.online) begin();
    });
  }, [hasFailed]);
}
