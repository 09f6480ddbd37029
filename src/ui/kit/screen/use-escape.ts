import { useEffect, useEffectEvent } from 'react';
import { closeByEscape } from '@/platform/escape';
import { useScreenFocus } from './use-screen-focus';

/** Closes something that isn't modal with the Escape key, while its screen is in front. */
export function useEscape(isOpen: boolean, close: () => void): void {
  const isInFront = useScreenFocus();
  const escape = useEffectEvent(close);
  useEffect(
    () => (isOpen && isInFront ? closeByEscape(() => escape()) : undefined),
    [isOpen, isInFront],
  );
}
