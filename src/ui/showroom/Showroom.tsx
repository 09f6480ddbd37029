import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { flushWrites } from '@/lib/db';
import { type PrefsRecord, setPrefs } from '@/lib/prefs';
import { Screen } from '../kit';
import { setInterfaceFontPercent } from '../kit/look/theme';
import { Parts } from './parts';

/**
 * All parts of the kit in all their states, at /showroom.
 * One part, in larger text: /showroom?part=rows&size=135
 * Settings for the whole app, which are stored: /showroom?part=none&prefs={"autoplayGif":false}
 */
export function Showroom() {
  const { part, size, prefs } = useLocalSearchParams<Record<'part' | 'size' | 'prefs', string>>();
  useEffect(() => {
    if (!size && !prefs) return;
    if (size) setInterfaceFontPercent(Number(size));
    if (prefs) setPrefs(JSON.parse(prefs) as Partial<PrefsRecord>);
    void flushWrites().then(() => {
      document.documentElement.dataset.keptSize = size ?? '';
    });
  }, [size, prefs]);
  return (
    <Screen>
      <Parts only={part} />
    </Screen>
  );
}
