import { useEffect, useEffectEvent } from 'react';
import { AppState } from 'react-native';
import { toLatinDigits } from '@/i18n';
import { readClipboard } from '@/platform/clipboard';

/** The clipboard can be read only a moment after the app is back. */
const SETTLE_MS = 300;

const codeOf = (text: string): string | null =>
  /^\d{6}$/.exec(toLatinDigits(text).trim())?.[0] ?? null;

/** Finds a code that the user copies in another app while the form waits for one. */
export function useCopiedCode(sentTo: string | null, onCode: (code: string) => void): void {
  const found = useEffectEvent(onCode);
  useEffect(() => {
    if (sentTo === null) return undefined;
    let isWanted = true;
    let wasAway = false;
    /** The clipboard's last code, or null without one. Undefined before the first read. */
    let known: string | null | undefined;
    let timer: ReturnType<typeof setTimeout> | undefined;

    const read = async () => {
      const text = await readClipboard().catch(() => undefined);
      if (text === undefined || !isWanted || AppState.currentState !== 'active') return;
      const before = known;
      known = codeOf(text);
      if (known !== null && before !== undefined && known !== before) found(known);
    };

    if (AppState.currentState === 'active') void read();
    const listener = AppState.addEventListener('change', (next) => {
      if (next === 'background') {
        wasAway = true;
        clearTimeout(timer);
      } else if (next === 'active' && wasAway) {
        wasAway = false;
        timer = setTimeout(() => void read(), SETTLE_MS);
      }
    });
    return () => {
      isWanted = false;
      clearTimeout(timer);
      listener.remove();
    };
  }, [sentTo]);
}
