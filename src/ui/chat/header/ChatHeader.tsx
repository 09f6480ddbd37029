import { StyleSheet, View } from 'react-native';
import { useSafeAreaInsets } from 'react-native-safe-area-context';
import { t } from '@/i18n';
import { people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import { useStore } from '@/lib/store';
import { useTheme } from '@/ui/theme';
import { Avatar, Glass, goBack, Icon, MovingTitle, Press } from '../../kit';
import { ChatSubtitle } from './ChatSubtitle';

export interface ChatHeaderProps {
  chatId: string;
  /** A support chat that is over; by the clock perhaps before its record says so. */
  supportClosed: boolean;
  /** The people whose messages alone are shown, with the names they were chosen by. */
  scope: { ids: readonly string[]; names: readonly string[] } | null;
  /** Ends the scope. */
  onShowAll: () => void;
  /** Shows a message of the timeline. */
  onJump: (seq: number) => void;
  /** After the history has been cleared for the user. */
  onCleared?: () => void;
  /** Tools of the menu; one that isn't given has no row there. */
  onSearch?: () => void;
  onMentions?: () => void;
  onPeople?: () => void;
}

/** The top of a chat: the way back, what chat it is, its menu, and the bars below them. Starts below the status bar. */
export function ChatHeader({ chatId }: ChatHeaderProps) {
  const theme = useTheme();
  const { top } = useSafeAreaInsets();
  const chat = useStore(({ chats }) => chats[chatId]);
  if (!chat) return null;
  const title = chatTitle(chat);
  return (
    <View style={[styles.area, { paddingTop: top + 6 }]}>
      <View style={styles.row}>
        <Glass>
          <Press accessibilityLabel={t('common.back')} onPress={goBack} style={styles.back}>
            <Icon name="arrowBack" color={theme.ink} />
          </Press>
        </Glass>
        <Glass style={styles.block}>
          <Avatar uri={chat.avatar} name={title} size={36} seed={chatId} />
          <View style={styles.texts}>
            <MovingTitle title={title} w="bold" size={15.5} accessibilityRole="header" />
            <ChatSubtitle
              chatId={chatId}
              showTyping
              subtitle={people(chat.member_count, chat.format)}
            />
          </View>
        </Glass>
      </View>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { gap: 6 },
  row: { flexDirection: 'row', gap: 6, paddingHorizontal: 8 },
  back: { width: 44, height: 44, alignItems: 'center', justifyContent: 'center' },
  block: { flex: 1, flexDirection: 'row', alignItems: 'center', gap: 8, paddingHorizontal: 4 },
  texts: { flex: 1, minWidth: 0 },
});
