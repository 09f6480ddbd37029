import { useEffect, useId } from 'react';
import { allowCapture, preventCapture } from '@/platform/screen-capture';

/** Prevents screenshots while the caller is mounted and protected, whatever other callers do. */
export function useCaptureProtection(isProtected: boolean): void {
  const key = useId();
  useEffect(() => {
    if (!isProtected) return undefined;
    preventCapture(key);
    return () => allowCapture(key);
  }, [key, isProtected]);
}
