import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { flushWrites } from '@/lib/db';
import { Screen } from '../kit';
import { setInterfaceFontPercent } from '../theme';
import { Parts } from './parts';

/** Every piece of the kit in all its states, at /showroom. One part of it, in larger text: /showroom?part=rows&size=135 */
export function Showroom() {
  const { part, size } = useLocalSearchParams<{ part?: string; size?: string }>();
  useEffect(() => {
    if (!size) return;
    setInterfaceFontPercent(Number(size));
    void flushWrites().then(() => {
      document.documentElement.dataset.keptSize = size;
    });
  }, [size]);
  return (
    <Screen>
      <Parts only={part} />
    </Screen>
  );
}
