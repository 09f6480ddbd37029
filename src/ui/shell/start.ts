/* oxlint-disable typescript/no-require-imports -- what loads when is the point of this file */
import { createElement, useEffect, useState } from 'react';
import { prepareStorage, readChatsAhead } from '@/lib/db';
import { codeLoaded } from '@/platform/code';
import { nextTask } from '@/platform/next-task';
import { libraries } from './libraries';

/**
 * Loads the code in pieces, so that the storage's answers get through in between. Theme, language
 * and settings are read when their modules load, so none of these may load before the storage is
 * open.
 */
async function load(opening: Promise<unknown>): Promise<void> {
  await codeLoaded();
  const { loadFonts } = require('@/platform/fonts') as typeof import('@/platform/fonts');
  const { fontFiles } =
    require('../kit/look/font-files') as typeof import('../kit/look/font-files');
  const { deviceLanguages } = require('@/platform/locales') as typeof import('@/platform/locales');
  const isChosen = async () => {
    await opening;
    return (require('@/i18n/language') as typeof import('@/i18n/language')).lang === 'ar';
  };
  void loadFonts(fontFiles, deviceLanguages()[0] === 'ar' ? undefined : isChosen);
  for (const library of libraries) {
    await nextTask();
    library();
  }
  await opening;
  (require('./start-session') as typeof import('./start-session')).startSessionAhead();
  await nextTask();
  require('../kit');
  await nextTask();
}

/** Renders the screens once their code is loaded. */
function draw(loading?: Promise<void>): void {
  const { renderRootComponent } =
    require('expo-router/build/renderRootComponent') as typeof import('expo-router/build/renderRootComponent');
  function Bootstrap() {
    const [isReady, setReady] = useState(!loading);
    useEffect(() => {
      const open = () => setReady(true);
      loading?.then(open, open); // code that fails to load fails again below, where it is noticed
    }, []);
    if (!isReady) return null;
    const { App } =
      require('expo-router/build/qualified-entry') as typeof import('expo-router/build/qualified-entry');
    return createElement(App);
  }
  renderRootComponent(Bootstrap);
}

/**
 * Loads the texts of the language in the settings. Starts with the device's language, which is
 * usually the same, while the settings are being read.
 */
async function loadTexts(opening: Promise<unknown>): Promise<void> {
  await codeLoaded();
  const texts = require('@/i18n/texts') as typeof import('@/i18n/texts');
  const { deviceLanguages } = require('@/platform/locales') as typeof import('@/platform/locales');
  void texts.loadTexts(deviceLanguages()[0]);
  await opening;
  return texts.loadTexts((require('@/i18n/language') as typeof import('@/i18n/language')).lang);
}

/** Browsers start the storage's worker through this thread, so it has to be free for a moment. */
const THREAD_START_MS = 20;

/** A browser's first date takes as long as rendering a screen, so a worker formats it ahead. */
function warmDates(): void {
  const script = new Blob(['new Intl.DateTimeFormat().format();close()']);
  new Worker(URL.createObjectURL(script));
}

/** Opens the app. The storage works beside this thread, so it is opened first. */
export function start(): void {
  const opening = loadTexts(
    prepareStorage().then(readChatsAhead, (error: unknown) => {
      console.warn('Could not read local preferences', error);
    }),
  );
  if (process.env.EXPO_OS === 'web') {
    setTimeout(warmDates);
    const show = () => draw();
    setTimeout(() => void load(opening).then(show, show), THREAD_START_MS);
  } else draw(load(opening)); // phones need something to render as soon as this file has run
}
