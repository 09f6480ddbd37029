import { useEffect, useRef } from 'react';
import { TextInput } from 'react-native';

/** By then a new screen is in sight, and a field that was locked is drawn unlocked: before, neither takes the focus. */
const FOCUS_MS = 180;

/**
 * The field that is written in first, as soon as it takes text, and again whenever it does so anew; unless the user is
 * writing in another by then.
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
