import { useEffect, useEffectEvent, useState } from 'react';
import { useOnceOnline } from './use-once-online';

const looks = new Set<() => void>();

/** What is shown may be old, as when the answer to a change was lost. Whoever shows the matter looks again. */
export const tellDoubt = (): void => looks.forEach((look) => look());

/** Looks again after each change in doubt. A look that fails, as without a connection, is made up for once there is one. */
export function useDoubt(isConcerned: boolean, look: () => Promise<void>): void {
  const [isOwed, setIsOwed] = useState(false);
  const begin = () =>
    void look().then(
      () => setIsOwed(false),
      () => setIsOwed(true),
    );
  const beginNow = useEffectEvent(begin);
  useEffect(() => {
    if (!isConcerned) return undefined;
    const mine = () => beginNow();
    looks.add(mine);
    return () => void looks.delete(mine);
  }, [isConcerned]);
  useOnceOnline(isConcerned && isOwed, begin);
}
