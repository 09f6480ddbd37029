import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { steadyNow } from '@/platform/time';

/** Counts the seconds until a request may be repeated. */
export function useCooldown() {
  const [end, setEnd] = useState(0);
  const [secondsLeft, setSecondsLeft] = useState(0);

  useEffect(() => {
    if (end === 0) return undefined;
    const count = () => {
      const left = Math.max(0, Math.ceil((end - steadyNow()) / 1_000));
      setSecondsLeft(left);
      if (left === 0) setEnd(0);
    };
    const ticking = setInterval(count, 1_000);
    // Timers don't run while the app is in the background.
    const listener = AppState.addEventListener('change', (next) => {
      if (next === 'active') count();
    });
    return () => {
      clearInterval(ticking);
      listener.remove();
    };
  }, [end]);

  const start = (seconds: number) => {
    setEnd(steadyNow() + seconds * 1_000);
    setSecondsLeft(seconds);
  };
  return { secondsLeft, start };
}
