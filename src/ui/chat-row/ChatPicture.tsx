/*
 * Picks the picture for a chat: an avatar, or a drawn circle with a bookmark for saved messages.
 */
import { StyleSheet, View } from 'react-native';
import { Avatar, Icon, underWhite } from '../kit';
import { useAvatarSize, useTheme } from '../kit/look/theme';
import { type ListedChat, listedTitle } from './listed-chat';

interface ChatPictureProps {
  chat: Pick<ListedChat, 'id' | 'kind' | 'title' | 'avatar' | 'support'>;
  size: number;
  /** The id that determines its colour. */
  seed?: string;
}

/** A chat's picture: the other person's in a support chat, a bookmark for saved messages. */
export function ChatPicture({ chat, size, seed = chat.id }: ChatPictureProps) {
  const theme = useTheme();
  // The circle drawn below uses this adapted side, while `Avatar` is handed the plain `size`.
  const side = useAvatarSize(size);
  const { kind, support, avatar } = chat;
  if (kind !== 'saved') {
    // In a support chat the chat's own avatar is ignored, even if the peer has none.
    const uri = support ? support.peer.avatar : avatar;
    return <Avatar uri={uri} name={listedTitle(chat)} seed={seed} size={size} />;
  }
  const circle = { width: side, height: side, borderRadius: side / 2 };
  // The bookmark takes 0.55 of the size but at most 24: a size of 40 gives 22, while 56 would give
  // 30.8 and is held at 24.
  return (
    <View style={[styles.saved, circle, { backgroundColor: underWhite(theme, theme.accent) }]}>
      <Icon name="bookmark" size={Math.min(24, 0.55 * size)} color={theme.accentInk} />
    </View>
  );
}

const styles = StyleSheet.create({
  saved: { alignItems: 'center', justifyContent: 'center' },
});
