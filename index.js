import '@expo/metro-runtime';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { createElement, useEffect, useState } from 'react';
import { prepareStorage } from './src/lib/db';
import { routeOfLink } from './src/lib/incoming-links';
import { loadFonts } from './src/platform/fonts';
import { rewriteAddress } from './src/platform/page';
import { fontFiles } from './src/ui/fonts';

rewriteAddress(routeOfLink);
void loadFonts(fontFiles); // beside the storage: the first screen waits for both

/** Theme, language and settings are read as their modules load, so the storage opens before any screen does. */
function Bootstrap() {
  const [isReady, setReady] = useState(false);
  useEffect(() => {
    let isShown = true;
    prepareStorage()
      .catch((error) => console.warn('Could not read local preferences', error))
      .finally(() => {
        if (isShown) setReady(true);
      });
    return () => {
      isShown = false;
    };
  }, []);
  return isReady ? createElement(require('expo-router/build/qualified-entry').App) : null;
}

// In builds for tests an address may name a piece of work to run in the app's place.
const task =
  process.env.EXPO_PUBLIC_SHOWROOM === '1'
    ? require('./test/page/tasks').taskInAddress()
    : undefined;

if (task) task();
else renderRootComponent(Bootstrap);
