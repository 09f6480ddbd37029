/*
 * Tells a component whether its screen is in front, and renders it again when a focus or blur
 * event changes that.
 */
import { NavigationContext } from 'expo-router/react-navigation';
import { useCallback, useContext, useSyncExternalStore } from 'react';

/** Whether the caller's screen is in front. Always true outside of screens. */
export function useScreenFocus(): boolean {
  const navigation = useContext(NavigationContext);
  // Stays the same function for one navigation object; a new one on each render would make React
  // subscribe again.
  const subscribe = useCallback(
    (changed: () => void) => {
      const ends = [
        navigation?.addListener('focus', changed),
        navigation?.addListener('blur', changed),
      ];
      return () => ends.forEach((end) => end?.());
    },
    [navigation],
  );
  const read = () => navigation?.isFocused() ?? true;
  return useSyncExternalStore(subscribe, read, read);
}
