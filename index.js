import '@expo/metro-runtime';
import { renderRootComponent } from 'expo-router/build/renderRootComponent';
import { createElement, useEffect, useState } from 'react';
import { prepareStorage } from './src/lib/db';

/** Theme, language and settings are read as their modules load, so the storage opens before any screen does. */
function Bootstrap() {
  const [ready, setReady] = useState(false);
  useEffect(() => {
    prepareStorage()
      .catch((error) => console.warn('Could not read local preferences', error))
      .finally(() => setReady(true));
  }, []);
  return ready ? createElement(require('expo-router/build/qualified-entry').App) : null;
}

renderRootComponent(Bootstrap);
