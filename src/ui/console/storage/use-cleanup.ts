/*
 * Holds the state of one cleanup and sends its requests. A dry request counts the files from
 * before a date; its result, together with the typed name, unlocks the deletion, which
 * `runStoragePurge` carries out batch by batch. Both actions run through `begin` under the same
 * key and check `mayContinue` before they start, so a closed screen or a changed account stops
 * them. Each action starts from `FRESH`, so nothing of an earlier count or result is left over.
 */
import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { localDateInput, parseLocalDate } from '@/i18n/local-date-input';
import { withoutDirectionMarks } from '@/i18n/text';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { errText } from '@/lib/error-texts';
import { useFeature } from '@/lib/features';
import type { StorageGroupRecord, StorageMode, StoragePreviewRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { dateNow } from '@/platform/time';
import { useOncePerVisit, type Visit } from '../../kit';
import { type Ending, isStoragePreview, type PurgeTotals, runStoragePurge } from './cleanup';
import { modeText, nameOf } from './texts';

export type Phase = 'idle' | 'preview' | 'running' | 'interrupted' | Ending;

interface Cleanup {
  phase: Phase;
  /** What would be deleted: everything from before `before`. */
  preview: (StoragePreviewRecord & { before: number }) | null;
  /** The group's name, typed to confirm. */
  name: string;
  isConfirming: boolean;
  totals: PurgeTotals;
  message: string | null;
}

const FRESH: Cleanup = {
  phase: 'idle',
  preview: null,
  name: '',
  isConfirming: false,
  totals: { completed: 0, pending: 0 },
  message: null,
};

interface PurgeRequest {
  chat_id: string;
  before: number;
  /**
   * The group's exact title, direction marks included, and not the text that the user typed. The
   * typed name is compared only on the device.
   */
  confirm: string;
  dry: boolean;
}

const requestPurge = (request: PurgeRequest) => ask('POST /admin/storage/purge', { body: request });

/**
 * Reads the store at the moment of the call instead of subscribing to it, so a loop that began in
 * an earlier render still notices that someone else has signed in or that the admin right is gone.
 */
const isStillStaff = (account: string): boolean => {
  const { me } = useStore.getState();
  return me?.id === account && me.platform_admin;
};

export interface CleanupOptions {
  group: StorageGroupRecord;
  /** The signed-in account. The cleanup stops when another one signs in. */
  account: string;
  mode: StorageMode;
  verifyMode: () => Promise<StorageMode>;
  onModeChange: (mode: StorageMode) => void;
}

/** Counts a group's old attachments, then deletes them in batches while the screen is open. */
export function useCleanup({ group, account, mode, verifyMode, onModeChange }: CleanupOptions) {
  const [date, setDate] = useState(() => localDateInput(dateNow()).date);
  const [state, setState] = useState(FRESH);
  // Merges into the latest state, not the state of this render. Functions that wait for an answer
  // need this, because several updates may have happened since they were created.
  const update = (part: Partial<Cleanup>) => setState((old) => ({ ...old, ...part }));
  const mayDelete = useFeature('storage_v2_ops') && mode === 'on';
  const begin = useOncePerVisit<'cleanup'>();
  const isOpen = useRef(true);
  useEffect(() => {
    // Set again here, not just in `useRef`, because React can run the cleanup and then the effect
    // again on the same component, as Strict Mode does in development. Without this line the ref
    // would stay false and no request would start.
    isOpen.current = true;
    return () => {
      isOpen.current = false;
    };
  }, []);
  const mayContinue = (isHere: Visit) => isOpen.current && isHere() && isStillStaff(account);

  const { preview, name, phase } = state;
  const { chat_id, title } = group;
  // An unreadable date becomes 0, which both `canPreview` and `loadPreview` refuse.
  const before = parseLocalDate(date) ?? 0;
  const isBusy = phase === 'preview' || phase === 'running';
  // Compares both names without direction marks, since nobody can see or type them. Spaces and
  // letter case must still match the name as shown.
  const isNamed =
    mayDelete &&
    !!preview &&
    preview.file_count > 0 &&
    withoutDirectionMarks(name) === nameOf(group);

  /** Shows a known reason for a refusal. Returns false for other errors. */
  const explain = (error: unknown): boolean => {
    const code = error instanceof ApiError ? error.code : '';
    if (code === 'storage_v2_off') {
      onModeChange('off');
      update({ message: modeText('off') });
    } else if (code === 'title_confirmation_required') {
      update({ message: t('storage.groupChanged') });
    } else return false;
    return true;
  };

  const loadPreview = () =>
    begin('cleanup', async (isHere) => {
      if (before <= 0 || !mayContinue(isHere)) return;
      setState({ ...FRESH, phase: 'preview' });
      try {
        const found = await requestPurge({ chat_id, before, confirm: title, dry: true });
        if (!isStoragePreview(found)) throw new Error('Invalid storage preview response');
        // Keeps the date with the count. The deletion uses this `before`, so it covers the same
        // period that the user saw counted.
        if (mayContinue(isHere)) update({ preview: { ...found, before } });
      } catch (error) {
        if (mayContinue(isHere) && !explain(error)) {
          update({ message: error instanceof ApiError ? errText(error) : t('common.error') });
        }
      }
      // Runs after success and failure alike, and changes the phase alone, so the count or the
      // message set above stays.
      update({ phase: 'idle' });
    });

  const purge = () =>
    begin('cleanup', async (isHere) => {
      if (!isNamed || !state.isConfirming || !mayContinue(isHere)) return;
      // Drops the stored count and the typed name, so deleting again needs a new count. The
      // `preview` used below is the one from this render and is still there.
      setState({ ...FRESH, phase: 'running' });
      try {
        // The mode may have changed since the screen was loaded. Anything but 'on' ends here,
        // before a batch is sent.
        const verified = await verifyMode();
        if (verified !== 'on') {
          update({ phase: 'idle', message: modeText(verified) });
          return;
        }
        const ending = await runStoragePurge(
          () => requestPurge({ chat_id, before: preview.before, confirm: title, dry: false }),
          () => mayContinue(isHere),
          (totals) => update({ totals }),
        );
        update({ phase: ending });
        // The server answered a real request with a mere count, so nothing was deleted by it.
        // Reporting the mode lets the screen stop offering deletion.
        if (ending === 'dry') onModeChange('dry');
      } catch (error) {
        // A known refusal has its own message and returns to 'idle'. Any other error may have come
        // after some batches, so it shows as 'interrupted', with the totals reached so far.
        update({ phase: explain(error) ? 'idle' : 'interrupted' });
      }
    });

  return {
    ...state,
    date,
    /** The count was for the earlier date, so it is dropped. */
    changeDate: (text: string) => {
      setDate(text);
      setState(FRESH);
    },
    changeName: (text: string) => update({ name: text }),
    setConfirming: (isConfirming: boolean) => update({ isConfirming }),
    mayDelete,
    isBusy,
    isNamed,
    canPreview: before > 0 && !isBusy && !state.isConfirming,
    loadPreview,
    purge,
  };
}
