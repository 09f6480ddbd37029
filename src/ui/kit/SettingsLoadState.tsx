/*
 * Shows a spinner until there is an error, then a fixed heading, the error's own text and a button
 * that calls retry.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { useTheme } from '../theme';
import { Button } from './Button';
import { Txt } from './Txt';

/** In place of a screen's content while its first load runs, or after it failed. */
export function SettingsLoadState({ error, retry }: { error?: string | null; retry: () => void }) {
  const theme = useTheme();
  // An empty error counts as none, so a failure has to bring some text or the spinner stays.
  if (!error) {
    return <ActivityIndicator color={theme.accent} style={styles.waiting} />;
  }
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

const styles = StyleSheet.create({
  waiting: { marginTop: 40 },
  failed: { marginTop: 12, padding: 20, gap: 10, alignItems: 'center' },
});
