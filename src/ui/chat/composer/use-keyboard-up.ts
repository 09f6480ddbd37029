import { useEffect, useState } from 'react';
import { watchKeyboard } from '@/platform/keyboard';

/** Whether a phone's keyboard covers the bottom of the screen, and with it the room that the system's bar needs. */
export function useKeyboardUp(): boolean {
  const [isUp, setIsUp] = useState(false);
  useEffect(() => watchKeyboard(setIsUp), []);
  return isUp;
}
