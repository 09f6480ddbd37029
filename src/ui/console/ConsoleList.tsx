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
/** Above the card that the list begins with. */
const TOP = 12;

interface ConsoleListProps<Item> {
  /** A later load that fails says so and leaves the list as it is. */
  list: Pick<Load<readonly Item[]>, 'loaded' | 'reload'>;
  keyOf: (item: Item) => string;
  /** Said only of an answer without anything in it; null where there may still be more. */
  none: { icon: IconName; title: string } | null;
  header?: ReactElement | null;
  footer?: ReactElement | null;
  /** What else the cards depend on, as the changes that are running. */
  state?: unknown;
  /** The item to begin with, in place of the first. */
  startAt?: number;
  children: (item: Item) => ReactElement;
}

/** What the staff decide about, one card each. */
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
