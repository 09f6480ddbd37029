/*
 * Loads a group's blocked senders and lifts blocks. Changes reported for the group reload the list
 * while the screen is in front. An unblock waits for the server before the person leaves the list.
 */
import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { isDenied } from '@/lib/api-error';
import {
  getPrivateRequestBlocks,
  invalidatePrivateRequests,
  subscribePrivateRequests,
  unblockPrivateRequests,
} from '@/lib/private-requests';
import type { PrivateRequestBlockRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { failureOf, useChange, useLoad, useScreenFocus } from '../../kit';
import { tellFailure } from '../tell-failure';

/** Returns null if the user may not see them. */
async function loadBlocks(groupId: string): Promise<PrivateRequestBlockRecord[] | null> {
  try {
    return (await getPrivateRequestBlocks(groupId)).blocks;
  } catch (error) {
    // Null counts as a loaded value, which `hasFailed` recognises below. Other errors are thrown
    // on, for `useLoad` to report.
    if (isDenied(error)) return null;
    throw error;
  }
}

/** The blocked senders of a group. Reloaded on each visit and when the group's requests change. */
export function useBlocks(groupId: string, account: string) {
  const { loaded, reload, show } = useLoad(groupId, () => loadBlocks(groupId));
  const blocks = loaded.kind === 'ready' ? loaded.value : null;
  const failure = failureOf(loaded);
  // The load result that was current when the user pulled. As soon as another object replaces it,
  // `isPulled` turns false without a reset.
  const [pulled, setPulled] = useState<typeof loaded>();

  const isInFront = useScreenFocus();
  // A ref, because an unblock must know after its await whether the screen is still in front;
  // `isInFront` would be the value from the time of the tap.
  const isWatched = useRef(false);
  useEffect(() => {
    if (!isInFront) return undefined;
    isWatched.current = true;
    const end = subscribePrivateRequests((chatId) => {
      if (chatId === groupId) reload();
    });
    return () => {
      isWatched.current = false;
      end();
    };
  }, [groupId, isInFront, reload]);

  const [isUnblocking, change] = useChange();
  const [unblocked, setUnblocked] = useState('');
  const unblock = (userId: string) => {
    // Reads the store directly, since the account can change during the request. If it has, the
    // list, the toast and the invalidation are all skipped; if the screen is merely out of sight,
    // the invalidation still runs.
    const isTheirs = () => useStore.getState().me?.id === account;
    const work = async () => {
      await unblockPrivateRequests(groupId, userId);
      if (!isTheirs()) return;
      if (isWatched.current) {
        show((blocks ?? []).filter(({ user_id }) => user_id !== userId));
        toast(t('privateRequests.unblocked'));
      }
      invalidatePrivateRequests(groupId);
    };
    // Stays set after the work ends; `unblocking` hides it behind null once `isUnblocking` is
    // false.
    setUnblocked(userId);
    void change(work, { failed: (error) => isWatched.current && tellFailure(error) });
  };

  return {
    blocks,
    hasFailed: failure !== undefined || (loaded.kind === 'ready' && loaded.value === null),
    failure,
    /** The user pulled to refresh, and is waiting. */
    isPulled: pulled === loaded,
    pull: () => {
      setPulled(loaded);
      reload();
    },
    /** The person being unblocked; only one at a time. */
    unblocking: isUnblocking ? unblocked : null,
    unblock,
  };
}
