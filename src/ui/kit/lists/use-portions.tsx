import { type ReactNode, useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button } from '../buttons/Button';

/** As many rows as fit a screen. They are rendered first, the others when there is time. */
const FIRST = 12;

/**
 * For a list within a page, which thousands of rows would slow down. Returns the rows to show, and
 * a button for more.
 */
export function usePortions<Item>(
  items: readonly Item[],
  size = 50,
): [shown: readonly Item[], more: ReactNode] {
  const [most, setMost] = useState(size);
  const isTime = useDeferredValue(items.length > 0, false);
  const more = isTime && items.length > most && (
    <View style={styles.more}>
      <Button
        small
        kind="ghost"
        title={t('security.loadMore')}
        onPress={() => setMost(most + size)}
      />
    </View>
  );
  return [items.slice(0, isTime ? most : FIRST), more];
}

const styles = StyleSheet.create({ more: { alignItems: 'center', padding: 12 } });
