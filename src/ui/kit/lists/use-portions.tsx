import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button } from '../buttons/Button';

/**
 * For a list amid a page's other content, which thousands of rows would slow down: those to show, and the row at their
 * end that brings more.
 */
export function usePortions<Item>(
  items: readonly Item[],
  size = 50,
): [shown: readonly Item[], more: ReactNode] {
  const [most, setMost] = useState(size);
  const more = items.length > most && (
    <View style={styles.more}>
      <Button
        small
        kind="ghost"
        title={t('security.loadMore')}
        onPress={() => setMost(most + size)}
      />
    </View>
  );
  return [items.slice(0, most), more];
}

const styles = StyleSheet.create({ more: { alignItems: 'center', padding: 12 } });
