import { NavigationContext } from 'expo-router/react-navigation';
import { useCallback, useContext } from 'react';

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
