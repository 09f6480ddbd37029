import { type RefObject, useEffect, useRef } from 'react';
import type { TextInput } from 'react-native';
import { hasRealKeyboard } from '@/platform/keyboard';

interface Circumstances {
  /** Which message is being answered or changed. */
  targetKey: string | null;
  /** Something replaces the field, or nothing can be written for now. */
  isAway: boolean;
}

/** Moves the focus to the field without a press. On phones this opens the keyboard. */
export function useFieldFocus(
  field: RefObject<TextInput | null>,
  { targetKey, isAway }: Circumstances,
): void {
  // Only for a newly chosen message: a user who returns to a chat may not want to write.
  const last = useRef(targetKey);
  useEffect(() => {
    if (targetKey !== null && targetKey !== last.current) field.current?.focus();
    last.current = targetKey;
  }, [field, targetKey]);

  // With a hardware keyboard the user can write on at once.
  useEffect(() => {
    const writeOn = () => {
      if (hasRealKeyboard()) field.current?.focus();
    };
    return isAway ? writeOn : undefined;
  }, [field, isAway]);
}
