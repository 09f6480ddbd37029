import { type ReactElement, use, useEffect, useRef, useState } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { markPerfListShown } from '@/lib/perf';
import { sync } from '@/lib/store';
import {
  FloatingChatBarHeight,
  LongList,
  type LongListRef,
  PicturesWait,
  PullToRefresh,
} from '../kit';
import { ConnectedChatRow } from './ConnectedChatRow';
import { loadConversations } from './load-conversations';
import { useMayReplaceRows } from './use-may-replace-rows';

/** Room for the floating button below the last row. */
const END = 82;
const USUAL_ROW = 74;

interface ChatListProps {
  ids: readonly string[];
  /** Identifies the selected view; each one starts at its top. */
  view: string;
  header: ReactElement | null;
  /** Shown in place of the rows when there are none. */
  empty: ReactElement;
  onLongPress: (chatId: string) => void;
}

export function ChatList({ ids, view, header, empty, onLongPress }: ChatListProps) {
  const barHeight = use(FloatingChatBarHeight);
  const [isRefreshing, setIsRefreshing] = useState(false);
  const [mayReplace, onFirstRows] = useMayReplaceRows();
  const { height } = useWindowDimensions();

  const list = useRef<LongListRef>(null);
  useEffect(() => {
    void list.current?.scrollToOffset({ offset: 0, animated: false });
  }, [view]);

  const hasChats = ids.length > 0;
  useEffect(() => {
    if (hasChats) markPerfListShown();
  }, [hasChats]);

  useEffect(() => (mayReplace ? loadConversations() : undefined), [mayReplace]);

  const refresh = async () => {
    setIsRefreshing(true);
    await sync(true);
    setIsRefreshing(false);
  };
  // Renders the first rows without the list, because that shows them sooner.
  if (!mayReplace && hasChats) {
    return (
      <PicturesWait value>
        <View {...onFirstRows} style={[styles.list, styles.still]}>
          {header}
          {ids.slice(0, Math.ceil(height / USUAL_ROW)).map((chatId) => (
            <ConnectedChatRow key={chatId} chatId={chatId} onLongPress={onLongPress} />
          ))}
        </View>
      </PicturesWait>
    );
  }
  return (
    <PullToRefresh isRefreshing={isRefreshing} onRefresh={() => void refresh()}>
      <LongList
        ref={list}
        data={ids}
        keyExtractor={(chatId) => chatId}
        renderItem={({ item }) => <ConnectedChatRow chatId={item} onLongPress={onLongPress} />}
        recycleItems
        estimatedItemSize={USUAL_ROW}
        drawDistance={400}
        ListHeaderComponent={header}
        ListEmptyComponent={empty}
        refreshing={isRefreshing}
        onRefresh={() => void refresh()}
        keyboardShouldPersistTaps="handled"
        keyboardDismissMode="on-drag"
        showsVerticalScrollIndicator={false}
        style={styles.list}
        contentContainerStyle={{ paddingBottom: END + barHeight }}
      />
    </PullToRefresh>
  );
}

const styles = StyleSheet.create({ list: { flex: 1 }, still: { overflow: 'hidden' } });
