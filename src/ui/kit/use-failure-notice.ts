import { useEffect } from 'react';
import { errText } from '@/lib/error-texts';
import { toast } from '@/lib/toast';
import type { Loaded } from './use-load';

/** For a screen that goes on showing what it has after a later load failed: it says so once. */
export function useFailureNotice<Value>(loaded: Loaded<Value>): void {
  const failure = loaded.kind === 'ready' ? loaded.failure : undefined;
  useEffect(() => {
    if (failure !== undefined) toast(errText(failure), 'err');
  }, [failure]);
}
