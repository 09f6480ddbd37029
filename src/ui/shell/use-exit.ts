import { useNavigationContainerRef } from 'expo-router';
import { useEffect } from 'react';
import { BackHandler, Platform } from 'react-native';
import { flushWrites } from '@/lib/db';

/** On the first screen, the back button closes the app once everything is written. */
export function useExit(isOpen: boolean): void {
  const container = useNavigationContainerRef();
  useEffect(() => {
    if (!isOpen || Platform.OS !== 'android') return undefined;
    let isShown = true;
    let isLeaving = false;
    const leave = async () => {
      isLeaving = true;
      await flushWrites().catch(() => undefined);
      isLeaving = false;
      if (isShown && !container.canGoBack()) BackHandler.exitApp();
    };
    const listener = BackHandler.addEventListener('hardwareBackPress', () => {
      if (!container.isReady() || container.canGoBack()) return false;
      if (!isLeaving) void leave();
      return true;
    });
    return () => {
      isShown = false;
      listener.remove();
    };
  }, [container, isOpen]);
}
