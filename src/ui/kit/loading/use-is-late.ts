import { useEffect, useState } from 'react';

/** Whether something has been awaited, or has stood, for longer than that. */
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
