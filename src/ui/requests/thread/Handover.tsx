import { type ReactNode, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { useStore } from '@/lib/store';
import { ChatHistory } from '../../chat/ChatHistory';
import { useIsLate } from '../../kit';

/** A chat that takes longer to load shows that by itself. */
const PATIENCE_MS = 3_000;

interface HandoverProps {
  /** The private chat that takes the thread's place; null while there is none. */
  chatId: string | null;
  /** The thread. */
  children: ReactNode;
}

/** Shows a thread until its chat is there, with its messages: what was just read or written never leaves the screen. */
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
