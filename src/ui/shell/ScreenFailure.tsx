import type { ErrorBoundaryProps } from 'expo-router';
import { useEffect } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { hideSplash } from '@/platform/splash';
import { Button, Empty, Screen } from '../kit';

/** Stands in for a screen that could not be drawn. */
export function ScreenFailure({ retry }: ErrorBoundaryProps) {
  useEffect(hideSplash, []);
  return (
    <Screen style={styles.centred}>
      <Empty
        icon="alert"
        title={t('common.error')}
        action={<Button title={t('common.tryAgain')} onPress={() => void retry()} />}
      />
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { justifyContent: 'center' } });
