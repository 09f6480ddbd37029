import { useFocusEffect } from 'expo-router/react-navigation';
import { useCallback, useState } from 'react';
import { areBlocksFresh, blockCache, refreshBlocks } from '@/lib/blocks';

/** Ids of the people whom the user has blocked. Refreshed after the screen's transition. */
export function useBlockedIds(passed: Promise<void>): ReadonlySet<string> {
  const [ids, setIds] = useState(blockCache.ids);
  useFocusEffect(
    useCallback(() => {
      let isInFront = true;
      const refresh = async () => {
        setIds(blockCache.ids); // applies a recent block at once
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
