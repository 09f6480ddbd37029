import { useEffect, useEffectEvent } from 'react';
import { closeByEscape } from '@/platform/escape';
import { useScreenFocus } from './use-screen-focus';

/** While `isOpen` and its screen is in front, the Escape key closes something that isn't modal. */
export function useEscape(isOpen: boolean, close: () => void): void {
  const isInFront = useScreenFocus();
  const escape = useEffectEvent(close);
  useEffect(
    () => (isOpen && isInFront ? closeByEscape(() => escape()) : undefined),
    [isOpen, isInFront],
  );
}
