import type { ReactNode } from 'react';
import { ScrollView, StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { columns, Screen, useLightStatusBar } from '../kit';
import { useTheme } from '../kit/look/theme';

/** A tab whose coloured header scrolls with the content. The status bar keeps its background. */
export function HeadedTab({ head, children }: { head: ReactNode; children: ReactNode }) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  useLightStatusBar();
  const ground = { backgroundColor: theme.bar };
  return (
    <Screen>
      <ScrollView contentContainerStyle={styles.content}>
        <View style={[styles.pulled, ground]} />
        <View style={[ground, { paddingTop: top }]}>
          <View style={columns.text}>{head}</View>
        </View>
        <View style={columns.text}>{children}</View>
      </ScrollView>
      <View style={[styles.statusBar, ground, { height: top }]} />
    </Screen>
  );
}

const PULLED = 600;

const styles = StyleSheet.create({
  content: { paddingBottom: 24 },
  /** Visible while the content is pulled down. */
  pulled: { position: 'absolute', top: -PULLED, start: 0, end: 0, height: PULLED },
  statusBar: { position: 'absolute', top: 0, start: 0, end: 0 },
});
