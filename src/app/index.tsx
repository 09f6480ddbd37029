import { useEffect } from 'react';
import { router } from '@/lib/navigation';
import { homeOf, isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { startAt } from '@/ui/shell/use-guards';

/** Draws nothing, and leads on to the user's first screen. */
export default function Index() {
  const home = useStore(homeOf);
  useEffect(() => {
    let isWanted = true;
    router.run(
      (screens) => {
        // The tabs already lie below every first screen. Opened again, they would be drawn twice.
        if (isSettled(useStore.getState())) screens.dismissTo(home);
        else startAt(screens, home);
      },
      () => isWanted,
    );
    return () => {
      isWanted = false;
    };
  }, [home]);
  return null;
}
