import { type ImperativeRouter, useSegments } from 'expo-router';
import { useEffect } from 'react';
import { router } from '@/lib/navigation';
import { guard, isSettled } from '@/lib/shell/guards';
import { openSavedLinks } from '@/lib/shell/saved-links';
import { useStore } from '@/lib/store';
import { hideSplash } from '@/platform/splash';

/** Removes all screens below: the user must not return to what they may no longer see. */
export function startAt(
  screens: ImperativeRouter,
  home: Parameters<ImperativeRouter['replace']>[0],
) {
  if (screens.canGoBack()) screens.dismissAll(); // `canDismiss` doesn't work on the first render
  screens.replace(home);
}

/** Queues a navigation; the returned function cancels it. */
function queue(task: (screens: ImperativeRouter) => void): () => void {
  let isWanted = true;
  router.run(task, () => isWanted);
  return () => {
    isWanted = false;
  };
}

/** Keeps users on screens that their session allows, and opens links from before the sign-in. */
export function useGuards(isOpen: boolean): void {
  const [first, second] = useSegments() as string[];
  const authed = useStore((state) => state.authed);
  const needsProfile = useStore((state) => state.needsProfile);

  useEffect(() => {
    if (!isOpen) return undefined;
    return queue((screens) => {
      hideSplash();
      const segments = [first, second].filter((segment) => segment !== undefined);
      const home = guard(segments, { authed, needsProfile });
      if (home) startAt(screens, home);
    });
  }, [authed, first, isOpen, needsProfile, second]);

  useEffect(() => {
    if (!isOpen || !isSettled({ authed, needsProfile }) || first === '(auth)') return undefined;
    return queue((screens) => {
      if (isSettled(useStore.getState())) openSavedLinks(screens, first);
    });
  }, [authed, first, isOpen, needsProfile]);
}
