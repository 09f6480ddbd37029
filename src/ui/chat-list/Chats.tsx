import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { useShallow } from 'zustand/react/shallow';
import { usePrefs } from '@/lib/prefs';
import { selectUnreadChats, useCalmStore } from '@/lib/store';
import {
  columns,
  NoResults,
  Screen,
  SEGMENT,
  TabChips,
  useReducedMotion,
  useSpokenResults,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { ChatList } from './ChatList';
import { ChatsHeader } from './ChatsHeader';
import { ChatSheet } from './ChatSheet';
import { ChatsListHeader } from './ChatsListHeader';
import { ChatsMenu } from './ChatsMenu';
import { ALL, chatFilter, activeChip, chipsOf, searchQuery } from './chips';
import { InvitationBanner } from './InvitationBanner';
import { NewCommunityButton } from './NewCommunityButton';
import { NoChats } from './NoChats';

const NONE: readonly string[] = [];
const PALE = 0.35;

/** The filter chips with their counts, and the selected one. */
function useChips() {
  const [selected, setSelected] = useState(ALL);
  const folders = usePrefs((prefs) => prefs.folders);
  const unread = useCalmStore(
    useShallow((state) => ({
      all: selectUnreadChats(state),
      groups: state.unreadGroups,
      channels: state.unreadChannels,
      ids: folders.length > 0 ? state.unreadChatIds : NONE,
    })),
  );
  const chips = chipsOf(folders, unread);
  return { chips, folders, chip: activeChip(selected, chips), select: setSelected };
}

/** The user's home: all chats, the latest first. */
export function Chats() {
  const theme = useTheme();
  const { chips, folders, chip, select } = useChips();
  const [search, setSearch] = useState<string | null>(null);
  const query = searchQuery(search ?? '');
  const ids = useCalmStore(useShallow(chatFilter(chip, folders, query)));
  const [isMenuOpen, setIsMenuOpen] = useState(false);
  const [heldChat, setHeldChat] = useState<string | null>(null);

  const isStill = useReducedMotion(false);
  const opacity = useSharedValue(1);
  const appearing = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  const choose = (key: string) => {
    select(key);
    if (isStill) return;
    opacity.set(PALE);
    opacity.set(withTiming(1, SEGMENT));
  };

  const isWhole = chip === ALL && !search;
  const isEmptied = !isWhole && ids.length === 0;
  useSpokenResults(`${chip} ${query}`, query !== '' || isEmptied ? ids.length : null);
  return (
    <Screen>
      <View style={[styles.top, { backgroundColor: theme.surface, borderColor: theme.line }]}>
        <View style={columns.text}>
          <ChatsHeader search={search} onSearch={setSearch} onMenu={() => setIsMenuOpen(true)} />
          <TabChips chips={chips} selected={chip} onSelect={choose} />
        </View>
      </View>
      <View style={columns.text}>
        <InvitationBanner />
      </View>
      <Animated.View style={[styles.list, appearing]}>
        <ChatList
          ids={ids}
          view={`${chip} ${query}`}
          header={chip === ALL && search === null ? <ChatsListHeader /> : null}
          empty={isWhole ? <NoChats /> : <NoResults />}
          onLongPress={setHeldChat}
        />
      </Animated.View>
      <NewCommunityButton />
      <ChatsMenu open={isMenuOpen} onClose={() => setIsMenuOpen(false)} />
      <ChatSheet chatId={heldChat} onClose={() => setHeldChat(null)} />
    </Screen>
  );
}

const styles = StyleSheet.create({
  top: { borderBottomWidth: StyleSheet.hairlineWidth },
  list: { flex: 1 },
});
