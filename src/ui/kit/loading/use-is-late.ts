import { useEffect, useState } from 'react';

/** Whether `isAwaited` has been true for longer than `ms`. */
export function useIsLate(isAwaited: boolean, ms: number): boolean {
  const [isLate, setLate] = useState(false);
  useEffect(() => {
    if (!isAwaited) return undefined;
    const timer = setTimeout(() => setLate(true), ms);
    return () => {
      clearTimeout(timer);
      setLate(false);
    };
  }, [isAwaited, ms]);
  return isLate;
}
