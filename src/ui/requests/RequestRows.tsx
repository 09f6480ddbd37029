/*
 * Draws the rows of a request in a virtualised list, each in its own `RowGuard`. The rows arrive
 * ready from the caller and are shown in the given order, with `mine` passed on unchanged.
 */
import { LegendList } from '@legendapp/list/react-native';
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { RowGuard } from '../kit';
import { RequestRow } from './RequestRow';
import type { ThreadRow } from './thread-rows';

interface RequestRowsProps {
  chatId: string;
  rows: readonly ThreadRow[];
  mine: boolean;
}

/**
 * The message id identifies a row, so it has to be unique within `rows`.
 */
const keyOf = ({ message }: ThreadRow) => message.id;

/** The texts of a request. They open at the last one, and follow it while it is near. */
export function RequestRows({ chatId, rows, mine }: RequestRowsProps) {
  // Asks for the start at the end only until the list reports that it is ready; later renders no
  // longer request it.
  const [isOpened, setOpened] = useState(false);
  return (
    <LegendList
      data={rows}
      keyExtractor={keyOf}
      renderItem={({ item }: { item: ThreadRow }) => (
        <RowGuard of={item}>
          <RequestRow chatId={chatId} row={item} mine={mine} />
        </RowGuard>
      )}
      recycleItems={false}
      estimatedItemSize={60}
      initialScrollAtEnd={!isOpened}
      onReady={() => setOpened(true)}
      alignItemsAtEnd
      maintainScrollAtEnd
      maintainScrollAtEndThreshold={0.25}
      keyboardDismissMode="interactive"
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      style={styles.list}
      contentContainerStyle={styles.content}
    />
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, content: { paddingVertical: 10 } });
