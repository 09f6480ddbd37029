/*
 * A small conversation with working message menus, on fixed messages. One hook supplies the
 * behaviour: it takes the chat, the user's rights and a ref, and returns props for the quick
 * reactions, the menu and the forward sheet, plus the handlers the rows call. The ref ties the
 * parts together, as the rows, the hook, the overlay and the outer touch handler share it.
 */
import { useRef, useState } from 'react';
import { ScrollView, StyleSheet, useWindowDimensions, View } from 'react-native';
import { isRTL } from '@/i18n';
import type { MessageRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { aChat } from '../../../test/records';
import { conversationRights } from '../chat/conversation-rights';
import {
  MenuMessageRow,
  MessageMenu,
  QuickReactionOverlay,
  type QuickReactionOverlayHandle,
  useMessageActions,
} from '../chat/menu';
import { ForwardSheet } from '../forwarding/ForwardSheet';
import { Wallpaper } from '../message/Wallpaper';
import { say } from './samples';

/**
 * Rows compare this with the sender's id to tell the user's own messages. It also stands in the
 * reactions of message 2, which makes that 👍 the user's own.
 */
const ME = 'u_me';
const NOON = new Date(2025, 5, 12, 9, 41).getTime();

/**
 * The id is built from seq and is the row's key, so a seq may be used once. Times follow it by the
 * minute: message 1 is at 9:42 and message 8 at 9:49.
 */
const message = (seq: number, fields: Partial<MessageRecord>): MessageRecord => ({
  id: `menu${seq}`,
  seq,
  kind: 'text',
  text: '',
  sender: { id: 'u_layla', name: say.typed, title: '', role: 'member' },
  media: null,
  reply_to: null,
  reply_preview: null,
  reactions: {},
  created_at: NOON + seq * 60_000,
  edited_at: null,
  ...fields,
});
/**
 * Spreading this replaces the whole sender. Without as const the role would widen to string and no
 * longer fit the record's type.
 */
const mine = { sender: { id: ME, name: say.typed, title: '', role: 'owner' as const } };
const ok = isRTL ? 'تمام' : 'Okay';

/**
 * Short, long and very tall messages from both sides, as a menu has to find room beside each; the
 * fourth repeats its paragraph nine times.
 */
const MESSAGES = [
  message(1, { text: ok }),
  message(2, { text: say.hint, reactions: { '👍': [ME, 'a'] } }),
  message(3, { ...mine, text: say.hint }),
  message(4, { text: `${say.hint}\n\n`.repeat(9) }),
  message(5, {
    kind: 'signal',
    text: ok,
    signal: {
      symbol: 'XAUUSD',
      side: 'buy',
      entry: 2400,
      sl: 2380,
      tps: [2410, 2420, 2450],
      rr: 2,
      sl_pct: 1,
      tp_pcts: [1, 2, 3],
      digits: 2,
      order: 'market',
      note: '',
      status: 'open',
      status_at: null,
      status_note: '',
      be: false,
      can_update: true,
    },
  }),
  message(6, { text: say.message }),
  message(7, { ...mine, text: say.message }),
  message(8, { ...mine, text: ok }),
];

const CHAT = aChat({
  id: 'showroom',
  title: say.title,
  role: 'owner',
  my_perms: ['pin', 'hide', 'delete'],
});

/** Messages to try long presses, taps, double taps and the right mouse button on. */
export function MessageMenus() {
  // The list scrolls inside a page that may scroll itself, so it needs a fixed height; without one
  // it would grow to fit its rows.
  const { height } = useWindowDimensions();
  // Worked out once, against the fixed time of the samples and not the present, so the rights do
  // not change with the day.
  const [rights] = useState(() => conversationRights(CHAT, NOON));
  // Null until the overlay mounts, hence the optional call in the touch handler.
  const quickReactions = useRef<QuickReactionOverlayHandle>(null);
  const loader = useRef(undefined);
  const { quick, menu, forward, ...actions } = useMessageActions({
    chat: CHAT,
    rights,
    myId: ME,
    quickReactions,
    scope: { key: '', loader },
    onReply: () => toast(say.title),
    onEdit: () => toast(say.title),
  });
  return (
    <View
      style={{ height }}
      onStartShouldSetResponderCapture={({ nativeEvent }) => {
        // Runs in the capture phase, before the rows see the touch, so open quick reactions can
        // react to a press elsewhere. Returning false leaves the touch unclaimed; true would keep
        // presses and scrolling from the list.
        quickReactions.current?.dismissOutside(nativeEvent.pageX, nativeEvent.pageY);
        return false;
      }}
    >
      <Wallpaper />
      <ScrollView testID="messages" contentContainerStyle={styles.messages}>
        {MESSAGES.map((m) => (
          <MenuMessageRow
            key={m.id}
            chatId={CHAT.id}
            m={m}
            mine={m.sender.id === ME}
            myId={ME}
            isGroup
            showName
            canReact
            quickReactions={quickReactions}
            onMenu={actions.onMenu}
            onReact={actions.onReact}
            onRetry={() => undefined}
            onJumpTo={() => undefined}
          />
        ))}
      </ScrollView>
      <QuickReactionOverlay ref={quickReactions} {...quick} />
      <MessageMenu {...menu} />
      <ForwardSheet {...forward} />
    </View>
  );
}

const styles = StyleSheet.create({ messages: { paddingVertical: 8 } });
