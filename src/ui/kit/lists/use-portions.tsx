import { type ReactNode, useDeferredValue, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button } from '../buttons/Button';

/** A screen has no room for more; they come first, and the others when there is time. */
const FIRST = 12;

/**
 * For a list amid a page's other content, which thousands of rows would slow down: those to show, and the row at their
 * end that brings more.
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
