import { type RefObject, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { hasRealKeyboard } from '@/platform/keyboard';

interface Circumstances {
  /** Which message is being answered or changed. */
  targetKey: string | null;
  /** Something else stands in the field's place, or nothing can be written for now. */
  isAway: boolean;
}

/** When the field takes the focus, and a phone's keyboard with it, without having been pressed. */
export function useFieldFocus(
  field: RefObject<TextInput | null>,
  { targetKey, isAway }: Circumstances,
): void {
  // Whoever chooses a message wants to write; whoever comes back to a chat may not.
  const last = useRef(targetKey);
  useEffect(() => {
    if (targetKey !== null && targetKey !== last.current) field.current?.focus();
    last.current = targetKey;
  }, [field, targetKey]);

  // With keys one writes on at once.
  useEffect(() => {
    const writeOn = () => {
      if (hasRealKeyboard()) field.current?.focus();
    };
    return isAway ? writeOn : undefined;
  }, [field, isAway]);
}
