import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/lib/store';
import { ChatHistory } from '../../chat/ChatHistory';
import { useIsLate } from '../../kit';

/** After this long, the chat is opened and shows its own loading state. */
const PATIENCE_MS = 3_000;

interface HandoverProps {
  /** The private chat that replaces the thread; null if there is none. */
  chatId: string | null;
  /** The thread. */
  children: ReactNode;
}

/** Shows the thread until its chat has messages, so that the texts never disappear in between. */
export function Handover({ chatId, children }: HandoverProps) {
  const [beganInChat] = useState(chatId !== null);
  const hasMessages = useStore(({ msgs, windowError }) => {
    const id = chatId ?? '';
    return (msgs[id] ?? []).length > 0 || !!windowError[id];
  });
  const isLate = useIsLate(chatId !== null && !hasMessages, PATIENCE_MS);
  const isOver = chatId !== null && (beganInChat || hasMessages || isLate);
  return (
    <View style={styles.whole}>
      {chatId !== null && <ChatHistory id={chatId} inPlace />}
      {!isOver && <View style={StyleSheet.absoluteFill}>{children}</View>}
    </View>
  );
}

const styles = StyleSheet.create({ whole: { flex: 1 } });
