import { useEffect, useId } from 'react';
import { allowCapture, preventCapture } from '@/platform/screen-capture';

/** No pictures are taken of the screen while its caller is there and protects it, whatever others of its kind do. */
export function useCaptureProtection(isProtected: boolean): void {
  const key = useId();
  useEffect(() => {
    if (!isProtected) return undefined;
    preventCapture(key);
    return () => allowCapture(key);
  }, [key, isProtected]);
}
