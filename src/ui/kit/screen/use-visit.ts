import { NavigationContext } from 'expo-router/react-navigation';
import { useCallback, useContext, useRef } from 'react';

/** Whether the screen has stayed in front since. */
export type Visit = () => boolean;

/**
 * Gives a function to call when something starts that is to go on only while the user stays: null when the
 * screen isn't in front at all. It holds even if what the screen draws changes meanwhile.
 */
export function useVisit(): () => Visit | null {
  const navigation = useContext(NavigationContext);
  return useCallback(() => {
    if (!navigation) return () => true;
    if (!navigation.isFocused()) return null;
    let hasLeft = false;
    const end = navigation.addListener('blur', () => {
      hasLeft = true;
      end();
    });
    return () => !hasLeft && navigation.isFocused();
  }, [navigation]);
}

/**
 * For what takes several steps, with a question among them: of each name one runs at a time, begun only while the
 * screen is in front, and told whether the user has stayed.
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
