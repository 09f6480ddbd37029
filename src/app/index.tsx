import { useEffect } from 'react';
import { router } from '@/lib/navigation';
import { homeOf, isSettled } from '@/lib/shell/guards';
import { useStore } from '@/lib/store';
import { startAt } from '@/ui/shell/use-guards';

/** The start: it draws nothing and leads on to where this user begins. */
export default function Index() {
  const home = useStore(homeOf);
  useEffect(() => {
    let isWanted = true;
    router.run(
      (screens) => {
        // The tabs stand beneath every first screen already: another pair of them would draw everything twice.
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
