import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { Button } from '../buttons/Button';
import type { Loaded } from '../loading/use-load';
import { Txt } from '../text/Txt';
import { Waiting } from './Waiting';

/** In place of a screen's content while its first load runs, or after it failed. */
export function SettingsLoadState({ error, retry }: { error?: string | null; retry: () => void }) {
  if (!error) return <Waiting style={styles.waiting} />;
  return (
    <View style={styles.failed}>
      <Txt w="bold" center>
        {t('groupSections.loadFailed')}
      </Txt>
      <Txt dim={2} center>
        {error}
      </Txt>
      <Button small kind="secondary" title={t('security.retry')} onPress={retry} />
    </View>
  );
}

/** The same for what `useLoad` gives, while it gives nothing to show. */
export const ScreenAwaited = ({
  loaded,
  retry,
}: {
  loaded: Loaded<unknown>;
  retry: () => void;
}) => (
  <SettingsLoadState
    error={loaded.kind === 'failed' ? errText(loaded.error) : null}
    retry={retry}
  />
);

const styles = StyleSheet.create({
  waiting: { marginTop: 40 },
  failed: { marginTop: 12, padding: 20, gap: 10, alignItems: 'center' },
});
