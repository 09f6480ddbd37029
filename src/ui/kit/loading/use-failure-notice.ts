import { useEffect } from 'react';
import { errText } from '@/lib/error-texts';
import { toastUnlessTold } from '@/lib/toast';
import type { Loaded } from './use-load';

/**
 * Shows each error once. A notice that is already on screen stays, since it says more: which upload
 * failed, what was saved.
 */
export function useErrorNotice(error: unknown): void {
  useEffect(() => {
    if (error !== undefined) toastUnlessTold(errText(error), 'err');
  }, [error]);
}

/** For a screen that keeps its content when a later load fails: shows that error once. */
export function useFailureNotice<Value>(loaded: Loaded<Value>): void {
  useErrorNotice(loaded.kind === 'ready' ? loaded.failure : undefined);
}
