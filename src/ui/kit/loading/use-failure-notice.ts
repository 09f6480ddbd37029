import { useEffect } from 'react';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import type { Loaded } from './use-load';

/** Says what went wrong, once for each error. */
export function useErrorNotice(error: unknown): void {
  useEffect(() => {
    if (error !== undefined) toast(errText(error), 'err');
  }, [error]);
}

/** For a screen that goes on showing what it has after a later load failed: it says so once. */
export function useFailureNotice<Value>(loaded: Loaded<Value>): void {
  useErrorNotice(loaded.kind === 'ready' ? loaded.failure : undefined);
}
