/*
 * Holds the state of the private messaging settings: the loaded record, the question being asked,
 * its error and whether a change is running. Direct changes and confirmed ones both pass through
 * `run`, so they share the busy state and the handling of failures. A success closes the question;
 * a failure shows inside it or, with no question open, through `tellFailure`.
 */
import { useState } from 'react';
import { ApiError } from '@/lib/api-error';
import { privateRequestError } from '@/lib/private-requests';
import { useChange, useLoad } from '../../kit';
import { tellFailure } from '../tell-failure';
import {
  archiveChannel,
  changeSetting,
  createChannel,
  loadSettings,
  type SettingChange,
} from './changes';

/** Actions that the owner has to confirm. */
export type Confirmed = 'disable_chat' | 'create_channel' | 'archive_channel';

/** Loads settings for the owner only. One change runs at a time. */
export function usePrivateSettings(groupId: string, isOwner: boolean) {
  const [attempt, setAttempt] = useState(0);
  // The attempt is the key of the load: going from "0" to "1" loads again. `show` puts in the
  // record that a change returns, without another load.
  const { loaded, show } = useLoad(isOwner ? String(attempt) : null, () => loadSettings(groupId));
  const [isArchived, setArchived] = useState(false);
  const [asked, setAsked] = useState<Confirmed | null>(null);
  const [error, setError] = useState<string | null>(null);
  const [isBusy, change] = useChange();

  const close = () => {
    setAsked(null);
    setError(null);
  };
  const fail = (failure: unknown) => {
    const isOver = failure instanceof ApiError && failure.code === 'updates_channel_archived';
    if (isOver) {
      setArchived(true);
      close();
    }
    // `asked` is still the value from when the action began, even after `close()` above. Without
    // the second check, the error would be set on a closed question and greet the next one.
    if (asked && !isOver) setError(privateRequestError(failure));
    else tellFailure(failure);
  };
  // Clears the last error first, so a second try doesn't show it while running.
  const run = (work: () => Promise<void>) => {
    setError(null);
    void change(work, { done: close, failed: fail });
  };
  const set = (setting: SettingChange) =>
    run(async () => show(await changeSetting(groupId, setting)));

  return {
    loaded,
    loadAgain: () => setAttempt(attempt + 1),
    set,
    isBusy,
    /** The updates channel is archived, and the group can't have another one. */
    isArchived,
    asked,
    /** Why the confirmed action failed. */
    error,
    askAbout: (next: Confirmed) => {
      // A question opened during a change would be closed when that change succeeds.
      if (!isBusy) setAsked(next);
    },
    close,
    // Does nothing if no question is open. The question stays open, and busy, until the action
    // ends.
    confirm: () => {
      if (asked === 'disable_chat') set({ private_chat: 0 });
      else if (asked === 'create_channel') run(() => createChannel(groupId));
      else if (asked) run(() => archiveChannel(groupId, () => setArchived(true)));
    },
  };
}
