import { useEffect, useState } from 'react';
import { watchKeyboard } from '@/platform/keyboard';

/** Whether the keyboard covers the bottom of the screen, and the inset of the system's bar. */
export function useKeyboardUp(): boolean {
  const [isUp, setIsUp] = useState(false);
  useEffect(() => watchKeyboard(setIsUp), []);
  return isUp;
}
