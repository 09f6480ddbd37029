import { type ReactElement, useRef } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  ScrollView,
  StyleSheet,
  View,
} from 'react-native';
import { RowGuard } from '../../kit';
import { RequestText } from './RequestText';
import type { ThreadRow } from './thread-rows';

interface RequestRowsProps {
  chatId: string;
  rows: readonly ThreadRow[];
  missing: ReactElement | undefined;
  mine: boolean;
}

/** In shares of the visible height: whoever is so near to the end sees what is added there. */
const NEAR_END = 0.25;

/** The texts of a request, opened at the last one. There are so few that all of them are always drawn. */
export function RequestRows({ chatId, rows, missing, mine }: RequestRowsProps) {
  const { list, ...following } = useEnd(rows.length > 0);
  return (
    <ScrollView
      ref={list}
      {...following}
      keyboardDismissMode="interactive"
      keyboardShouldPersistTaps="handled"
      showsVerticalScrollIndicator={false}
      contentContainerStyle={styles.content}
    >
      {missing && <View style={styles.missing}>{missing}</View>}
      {rows.map((row) => (
        <RowGuard key={row.message.id} of={row}>
          <RequestText chatId={chatId} row={row} mine={mine} />
        </RowGuard>
      ))}
    </ScrollView>
  );
}

/** Keeps a list at its end until somebody scrolls up from there. */
function useEnd(hasRows: boolean) {
  const list = useRef<ScrollView>(null);
  const place = useRef({ offset: 0, isAtEnd: true, isOpened: false });
  return {
    list,
    onContentSizeChange: () => {
      const { isAtEnd, isOpened } = place.current;
      if (isAtEnd) list.current?.scrollToEnd({ animated: isOpened });
      place.current.isOpened = hasRows;
    },
    onLayout: () => {
      if (place.current.isAtEnd) list.current?.scrollToEnd({ animated: false });
    },
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
      const below = contentSize.height - contentOffset.y - layoutMeasurement.height;
      const isNear = below <= NEAR_END * layoutMeasurement.height;
      // On its way down to a new text the list is still to arrive.
      if (isNear || contentOffset.y < place.current.offset) place.current.isAtEnd = isNear;
      place.current.offset = contentOffset.y;
    },
    scrollEventThrottle: 32,
  };
}

const styles = StyleSheet.create({
  content: { flexGrow: 1, justifyContent: 'flex-end', paddingVertical: 10 },
  missing: { flexGrow: 1, justifyContent: 'center' },
});
