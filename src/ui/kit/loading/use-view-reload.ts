import { useEffect, useEffectEvent, useState } from 'react';
import { isRefusal } from '@/lib/api-error';
import { onReloadViews } from '@/lib/reload-views';
import { sync } from '@/lib/store';
import { useOnceOnline } from './use-once-online';

/** Time for a failing server or a bad connection to recover. */
const NEXT_LOOK_MS = 4_000;

onReloadViews(() => void sync(true)); // reloads what comes with the chats

/**
 * Calls `look` whenever `reloadViews` is called, and again until it gets an answer. After a lost
 * connection, calls it as soon as there is one.
 */
export function useViewReload(isConcerned: boolean, look: () => Promise<void>): void {
  const [isOwed, setIsOwed] = useState(false);
  const begin = () =>
    void look().then(
      () => setIsOwed(false),
      (error: unknown) => setIsOwed(!isRefusal(error)),
    );
  const beginNow = useEffectEvent(begin);
  useEffect(() => {
    if (!isConcerned) return undefined;
    return onReloadViews(() => beginNow());
  }, [isConcerned]);
  const isWaiting = isConcerned && isOwed;
  useEffect(() => {
    if (!isWaiting) return undefined;
    const next = setInterval(() => beginNow(), NEXT_LOOK_MS);
    return () => clearInterval(next);
  }, [isWaiting]);
  useOnceOnline(isWaiting, begin);
}
