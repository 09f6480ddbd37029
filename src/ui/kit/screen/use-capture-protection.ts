import { useEffect } from 'react';
import { allowCapture, preventCapture } from '@/platform/screen-capture';

/** No pictures are taken of the screen while its caller is there and protects it. Each caller has a key of its own. */
export function useCaptureProtection(key: string, isProtected: boolean): void {
  useEffect(() => {
    if (!isProtected) return undefined;
    preventCapture(key);
    return () => allowCapture(key);
  }, [key, isProtected]);
}
