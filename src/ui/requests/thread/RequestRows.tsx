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

/** As a part of the visible height. A list this near to its end follows new texts. */
const NEAR_END = 0.25;

/** A request's texts, scrolled to the last one. All are rendered, since there are only a few. */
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

/** Keeps the list at its end until the user scrolls up. */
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
      // While it scrolls down to a new text, the list isn't at its end yet.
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
