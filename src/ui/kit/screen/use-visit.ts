import { NavigationContext } from 'expo-router/react-navigation';
import { useCallback, useContext, useRef } from 'react';
import { interruptionChange, isInterrupted } from './interruption';

/** Whether the user has stayed on the screen. A call in between doesn't count as leaving. */
export type Visit = () => boolean;

/**
 * Returns a function to call when something starts that may go on only while the user stays. Its
 * result tells whether they have stayed, whatever the screen renders meanwhile. Null if the screen
 * isn't in front.
 */
export function useVisit(): () => Visit | null {
  const navigation = useContext(NavigationContext);
  return useCallback(() => {
    if (!navigation) return () => true;
    if (!navigation.isFocused()) return null;
    let hasLeft = false;
    const end = navigation.addListener('blur', () => {
      if (isInterrupted()) return;
      hasLeft = true;
      end();
    });
    return () => !hasLeft && navigation.isFocused();
  }, [navigation]);
}

/**
 * Waits while a call covers the user's screen. Without this, a form that was saved meanwhile would
 * stay open as if it hadn't been sent.
 */
export async function untilUncovered(isHere: Visit): Promise<void> {
  while (isInterrupted() && !isHere()) await interruptionChange();
}

/**
 * For actions of several steps, such as with a question in between. Starts an action only while the
 * screen is in front, and only once at a time for each name. `isHere` tells whether the user has
 * stayed.
 */
export function useOncePerVisit<Name extends string>(): (
  name: Name,
  act: (isHere: Visit) => Promise<void>,
) => void {
  const visit = useVisit();
  const running = useRef(new Set<Name>());
  return (name, act) => {
    const isHere = visit();
    if (!isHere || running.current.has(name)) return;
    running.current.add(name);
    void act(isHere).finally(() => running.current.delete(name));
  };
}
