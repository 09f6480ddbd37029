import { useEffect, useRef } from 'react';
import { TextInput } from 'react-native';

/** A field on a new screen, or one that was just unlocked, can't take the focus sooner. */
const FOCUS_MS = 180;

/**
 * Focuses a form's first field as soon as it accepts text, and again each time it is unlocked.
 * Doesn't take the focus from another field.
 */
export function useFocusedField(isLocked = false) {
  const field = useRef<TextInput>(null);
  useEffect(() => {
    if (isLocked) return undefined;
    const timer = setTimeout(() => {
      if (!TextInput.State.currentlyFocusedInput()) field.current?.focus();
    }, FOCUS_MS);
    return () => clearTimeout(timer);
  }, [isLocked]);
  return field;
}
