import type { ReactElement } from 'react';
import { StyleSheet } from 'react-native';
import {
  Empty,
  FocusArea,
  type IconName,
  type Load,
  LongList,
  RowGuard,
  ScreenAwaited,
  TextColumn,
  useFailureNotice,
  useScreenBottomPadding,
} from '../kit';

const USUAL_CARD = 200;
/** The space above the card that the list begins with. */
const TOP = 12;

interface ConsoleListProps<Item> {
  /** If a later load fails, the list stays and a notice says so. */
  list: Pick<Load<readonly Item[]>, 'loaded' | 'reload'>;
  keyOf: (item: Item) => string;
  /** Shown for an empty answer. Null if there may still be more. */
  none: { icon: IconName; title: string } | null;
  header?: ReactElement | null;
  footer?: ReactElement | null;
  /** Other values that the cards depend on, such as the running changes. */
  state?: unknown;
  /** The index of the item to scroll to first. */
  startAt?: number;
  children: (item: Item) => ReactElement;
}

/** A list of cards, one for each item that the staff decide about. */
export function ConsoleList<Item>({
  list: { loaded, reload },
  keyOf,
  none,
  header,
  footer,
  state,
  startAt,
  children,
}: ConsoleListProps<Item>) {
  const paddingBottom = useScreenBottomPadding();
  useFailureNotice(loaded);
  if (loaded.kind !== 'ready') return <ScreenAwaited loaded={loaded} retry={reload} />;
  return (
    <FocusArea isList style={styles.list}>
      <LongList
        data={loaded.value}
        extraData={state}
        keyExtractor={keyOf}
        renderItem={({ item }) => (
          <RowGuard of={item}>
            <TextColumn>{children(item)}</TextColumn>
          </RowGuard>
        )}
        estimatedItemSize={USUAL_CARD}
        ListHeaderComponent={header}
        ListFooterComponent={footer}
        ListEmptyComponent={none && <Empty {...none} />}
        initialScrollIndex={startAt === undefined ? undefined : { index: startAt, viewOffset: TOP }}
        keyboardShouldPersistTaps="handled"
        contentContainerStyle={{ paddingTop: TOP, paddingBottom }}
        style={styles.list}
      />
    </FocusArea>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 } });
