import { useEffect } from 'react';
import { homeOf } from '@/lib/guards';
import { router } from '@/lib/navigation';
import { useStore } from '@/lib/store';

/** The start: it draws nothing and leads on to where this user begins. */
export default function Index() {
  const home = useStore(homeOf);
  useEffect(() => {
    let isWanted = true;
    router.run(
      (screens) => screens.replace(home),
      () => isWanted,
    );
    return () => {
      isWanted = false;
    };
  }, [home]);
  return null;
}
