import { useEffect, useState } from 'react';
import { StyleSheet } from 'react-native';
import { direction, t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import { useStore } from '@/lib/store';
import { steadyNow } from '@/platform/time';
import { CutText } from '../../kit';

/** How long somebody counts as typing after the last sign of it. */
const TYPING_MS = 5_000;

export interface ChatSubtitleProps {
  chatId: string;
  showTyping: boolean;
  subtitle: string;
}

/** The line under a chat's title: who is typing, or what the chat is. */
export function ChatSubtitle({ chatId, showTyping, subtitle }: ChatSubtitleProps) {
  const typing = useStore((state) => (showTyping ? state.typing[chatId] : undefined));
  const [expired, setExpired] = useState(0);
  useEffect(() => {
    if (!typing) return undefined;
    const { at } = typing;
    const timer = setTimeout(() => setExpired(at), Math.max(0, at + TYPING_MS - steadyNow()));
    return () => clearTimeout(timer);
  }, [typing]);
  const isTyping = !!typing && typing.at > expired;
  return (
    <CutText size={12.5} dim={2} lines={1} writingDirection={direction} style={styles.line}>
      {isTyping ? t('chat.isTypingId', { arg1: localizeDisplayName(typing.name) }) : subtitle}
    </CutText>
  );
}

const styles = StyleSheet.create({ line: { paddingHorizontal: 2 } }); // like a scrolling title
