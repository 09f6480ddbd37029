import { useEffect, useEffectEvent, useState } from 'react';
import { isRefusal } from '@/lib/api-error';
import { atDoubt } from '@/lib/look-again';
import { sync } from '@/lib/store';
import { useOnceOnline } from './use-once-online';

/** A server with a fault of its own, or a line that drops calls, may be over it by then. */
const NEXT_LOOK_MS = 4_000;

atDoubt(() => void sync(true)); // for what is kept with the chats

/** Looks again after each change in doubt, until there is an answer; without a connection, as soon as there is one. */
export function useDoubt(isConcerned: boolean, look: () => Promise<void>): void {
  const [isOwed, setIsOwed] = useState(false);
  const begin = () =>
    void look().then(
      () => setIsOwed(false),
      (error: unknown) => setIsOwed(!isRefusal(error)),
    );
  const beginNow = useEffectEvent(begin);
  useEffect(() => {
    if (!isConcerned) return undefined;
    return atDoubt(() => beginNow());
  }, [isConcerned]);
  const isWaiting = isConcerned && isOwed;
  useEffect(() => {
    if (!isWaiting) return undefined;
    const next = setInterval(() => beginNow(), NEXT_LOOK_MS);
    return () => clearInterval(next);
  }, [isWaiting]);
  useOnceOnline(isWaiting, begin);
}
