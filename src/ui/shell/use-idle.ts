import { useEffect, useState } from 'react';
import { PERF_LOCAL } from '@/lib/perf-switch';
import { isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { isDesktop } from '@/platform/desktop';

const PATIENCE_MS = 1_000;

/** True once the first screen has been rendered and the app is idle. */
export function useIdle(isOpen: boolean): boolean {
  const [isIdle, setIdle] = useState(false);
  useEffect(() => {
    if (!isOpen || PERF_LOCAL) return undefined;
    let rest: ReturnType<typeof requestIdleCallback> | undefined;
    const frame = requestAnimationFrame(() => {
      if (typeof requestIdleCallback === 'function') {
        rest = requestIdleCallback(() => setIdle(true), { timeout: PATIENCE_MS });
      } else setIdle(true);
    });
    return () => {
      cancelAnimationFrame(frame);
      if (rest !== undefined) cancelIdleCallback(rest);
    };
  }, [isOpen]);
  return isIdle;
}

/** Push, taps on notifications and update checks, for signed-in users on phones. */
export function useIdleServices(isIdle: boolean): void {
  const authed = useStore((state) => state.authed);
  const needsProfile = useStore((state) => state.needsProfile);
  useEffect(() => {
    if (!isIdle || isDesktop || !isSettled({ authed, needsProfile })) return undefined;
    let isActive = true;
    let stop: (() => void) | undefined;
    const isCurrent = () => isActive && isSettled(useStore.getState());
    import('@/lib/shell/idle-services').then(
      ({ startIdleServices }) => {
        if (isCurrent()) stop = startIdleServices(isCurrent);
      },
      () => undefined, // the app works without them
    );
    return () => {
      isActive = false;
      stop?.();
    };
  }, [authed, isIdle, needsProfile]);
}
