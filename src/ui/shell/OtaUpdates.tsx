import { useSegments } from 'expo-router';
import { useEffect, useState } from 'react';
import { AppState, StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { useCall } from '@/lib/call';
import { flushWrites } from '@/lib/db';
import {
  asksToReopen,
  fetchScriptUpdate,
  isBusy,
  useOtaRecording,
} from '@/lib/shell/script-updates';
import { toast } from '@/lib/toast';
import { reopenWithUpdate, useDownloadedUpdate } from '@/platform/updates';
import { Button, Sheet, Txt } from '../kit';

const isForegroundNow = () => (AppState.currentState ?? 'active') === 'active';

function useForeground(): boolean {
  const [isForeground, setForeground] = useState(isForegroundNow);
  useEffect(() => {
    const listener = AppState.addEventListener('change', () => setForeground(isForegroundNow()));
    return () => listener.remove();
  }, []);
  return isForeground;
}

/** Fetches updates of the app's scripts, and asks to reopen the app for a critical one. */
export function OtaUpdates() {
  const isForeground = useForeground();
  const update = useDownloadedUpdate();
  const [screen] = useSegments();
  const isCalling = useCall(({ call }) => !!call && call.status !== 'ended');
  const recordings = useOtaRecording(({ count }) => count);
  const [dismissed, setDismissed] = useState<string | null>(null);
  const [isReopening, setReopening] = useState(false);

  useEffect(() => {
    if (isForeground) void fetchScriptUpdate();
  }, [isForeground]);

  const asks = asksToReopen({
    update,
    dismissed,
    isForeground,
    screen,
    isCalling,
    recordings,
  });

  const later = () => {
    if (update && !isReopening) setDismissed(update.id);
  };

  const mayReopen = () => isForegroundNow() && !isBusy();

  const reopen = async () => {
    if (!asks || isReopening || !mayReopen()) return;
    setReopening(true);
    try {
      await flushWrites();
      if (mayReopen()) {
        await reopenWithUpdate();
        return; // the app is restarting
      }
    } catch {
      toast(t('ota.reopenFailed'), 'err');
    }
    setReopening(false);
  };

  return (
    <Sheet
      open={asks}
      onClose={later}
      locked={isReopening}
      accessibilityLabel={t('ota.ready')}
      bodyStyle={styles.texts}
      footer={
        <>
          <Button title={t('ota.reopen')} loading={isReopening} onPress={() => void reopen()} />
          <Button kind="secondary" title={t('ota.later')} disabled={isReopening} onPress={later} />
        </>
      }
    >
      <Txt w="bold" size={20} center accessibilityRole="header">
        {t('ota.ready')}
      </Txt>
      <Txt dim={2} center>
        {t('ota.readyBody')}
      </Txt>
    </Sheet>
  );
}

const styles = StyleSheet.create({ texts: { gap: 8, paddingHorizontal: 20, paddingVertical: 12 } });
