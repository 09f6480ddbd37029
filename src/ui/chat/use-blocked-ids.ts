import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useState } from 'react';
import { areBlocksFresh, blockCache, refreshBlocks } from '@/lib/blocks';

/** The people whose messages the user doesn't see. The server is asked once the screen has moved in. */
export function useBlockedIds(passed: Promise<void>): ReadonlySet<string> {
  const [ids, setIds] = useState(blockCache.ids);
  useFocusEffect(
    useCallback(() => {
      let isInFront = true;
      const refresh = async () => {
        setIds(blockCache.ids); // somebody blocked a moment ago is gone at once
        if (areBlocksFresh()) return;
        await passed;
        if (isInFront) await refreshBlocks();
        if (isInFront) setIds(blockCache.ids);
      };
      void refresh();
      return () => {
        isInFront = false;
      };
    }, [passed]),
  );
  return ids;
}
