import type { ErrorBoundaryProps } from 'expo-router';
import { NavigationContext } from 'expo-router/react-navigation';
import { useContext, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { hideSplash } from '@/platform/splash';
import { Failure, Header, Screen } from '../kit';

/** Replaces a screen that failed to render. Has a back button if another screen lies below. */
export function ScreenFailure({ retry }: ErrorBoundaryProps) {
  const navigation = useContext(NavigationContext);
  useEffect(hideSplash, []);
  return (
    <Screen>
      {navigation?.canGoBack() && <Header />}
      <View style={styles.centred}>
        <Failure retry={() => void retry()} />
      </View>
    </Screen>
  );
}

const styles = StyleSheet.create({ centred: { flex: 1, justifyContent: 'center' } });
