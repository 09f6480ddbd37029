import { useEffect, useEffectEvent, useState } from 'react';
import { isRefusal } from '@/lib/api-error';
import { sync } from '@/lib/store';
import { useOnceOnline } from './use-once-online';

/** A server with a fault of its own, or a line that drops calls, may be over it by then. */
const NEXT_LOOK_MS = 4_000;

const looks = new Set<() => void>();

/** What is shown may be old, as when the answer to a change was lost. Whoever shows the matter looks again. */
export function tellDoubt(): void {
  void sync(true); // for what is kept with the chats
  looks.forEach((look) => look());
}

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
    const mine = () => beginNow();
    looks.add(mine);
    return () => void looks.delete(mine);
  }, [isConcerned]);
  const isWaiting = isConcerned && isOwed;
  useEffect(() => {
    if (!isWaiting) return undefined;
    const next = setInterval(() => beginNow(), NEXT_LOOK_MS);
    return () => clearInterval(next);
  }, [isWaiting]);
  useOnceOnline(isWaiting, begin);
}
