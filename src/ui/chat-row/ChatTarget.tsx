/*
 * Draws one pressable row with a chat's picture, its title, an optional second line and an icon at
 * the end. All it shows comes from props or the theme and it keeps no state, so the caller decides
 * what a press does and when the row is busy or disabled.
 */
import { StyleSheet, View } from 'react-native';
import { commaList } from '@/i18n/format';
import { Icon, type IconName, ListTitle, Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { ChatPicture } from './ChatPicture';
import { type ListedChat, listedTitle } from './listed-chat';

interface ChatTargetProps {
  chat: ListedChat;
  /** The line below the title. */
  sub?: string;
  /** What a press does. */
  icon: IconName;
  /**
   * Shows a clock instead of `icon` and reports the row as busy to screen readers. It doesn't
   * block presses by itself: set `disabled` for that.
   */
  isBusy: boolean;
  disabled: boolean;
  onPress: () => void;
}

/** One of several chats in a sheet: as a receiver, or to be sent itself. */
export function ChatTarget(props: ChatTargetProps) {
  const { chat, sub, icon, isBusy, disabled, onPress } = props;
  // Used for both the visible title and the spoken label, so the two can't differ.
  const title = listedTitle(chat);
  const theme = useTheme();
  return (
    <Press
      disabled={disabled}
      dim={false}
      accessibilityLabel={commaList([title, sub])}
      accessibilityState={{ busy: isBusy }}
      onPress={onPress}
      style={styles.row}
    >
      <ChatPicture chat={chat} size={40} />
      <View style={styles.texts}>
        <ListTitle size={16}>{title}</ListTitle>
        {sub !== undefined && (
          <Txt size={12.5} dim={2} numberOfLines={1}>
            {sub}
          </Txt>
        )}
      </View>
      <Icon name={isBusy ? 'clock' : icon} color={isBusy ? theme.ink3 : theme.accent} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 58,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 20,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
});
