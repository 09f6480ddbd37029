import { useEffect, useState } from 'react';
import { AppState } from 'react-native';
import { initializeDirection, needsDirectionReload, refreshDeviceLanguage } from '@/i18n';
import { useStore } from '@/lib/store';
import { areFontsSettled, loadFonts } from '@/platform/fonts';
import { fontFiles } from '../kit/look/font-files';
import { startSession } from './start-session';

/** True once the layout has the language's direction, or the reload for it has failed. */
function useDirection(): boolean {
  const [isSettled, setSettled] = useState(!needsDirectionReload);
  useEffect(() => {
    initializeDirection().catch(() => setSettled(true));
    const listener = AppState.addEventListener('change', (next) => {
      if (next === 'active') refreshDeviceLanguage().catch(() => undefined);
    });
    return () => listener.remove();
  }, []);
  return isSettled;
}

function useFonts(): boolean {
  const [isSettled, setSettled] = useState(areFontsSettled);
  useEffect(() => void loadFonts(fontFiles).then(() => setSettled(true)), []);
  return isSettled;
}

/** Starts the session. True once direction, fonts and store are ready for the first screen. */
export function useStartGate(): boolean {
  const hasDirection = useDirection();
  const hasFonts = useFonts();
  const isStoreReady = useStore(({ ready }) => ready);
  useEffect(() => {
    if (hasDirection) startSession();
  }, [hasDirection]);
  return hasDirection && hasFonts && isStoreReady;
}
