import { useEffect } from 'react';
import { errText } from '@/lib/error-texts';
import { toastUnlessTold } from '@/lib/toast';
import type { Loaded } from './use-load';

/** Says what went wrong, once for each error. A notice that is showing knows more: which upload failed, what was saved. */
export function useErrorNotice(error: unknown): void {
  useEffect(() => {
    if (error !== undefined) toastUnlessTold(errText(error), 'err');
  }, [error]);
}

/** For a screen that goes on showing what it has after a later load failed: it says so once. */
export function useFailureNotice<Value>(loaded: Loaded<Value>): void {
  useErrorNotice(loaded.kind === 'ready' ? loaded.failure : undefined);
}
