/*
 * Lists the communities that two users share, each as a row that opens its chat. An empty list
 * renders nothing, not even the heading, and the heading has separate texts for one and for
 * several.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, people } from '@/i18n/format';
import { openChatScreen } from '@/lib/navigation';
import type { ProfileAnswer } from '@/lib/records';
import { Avatar, Icon, ListTitle, Press, Section, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/**
 * `shared` may be absent from the answer, so the null is taken off before the element type is
 * read.
 */
type SharedChat = NonNullable<ProfileAnswer['shared']>[number];

/** The communities that both users are in. */
export const SharedChats = ({ chats }: { chats: readonly SharedChat[] }) =>
  chats.length > 0 && (
    <Section
      title={t(chats.length === 1 ? 'user.communityInCommonId' : 'user.communitiesInCommonId')}
    >
      {chats.map((chat) => (
        <SharedChatRow key={chat.id} chat={chat} />
      ))}
    </Section>
  );

function SharedChatRow({
  chat: { id, title, avatar, member_count, format },
}: {
  chat: SharedChat;
}) {
  const theme = useTheme();
  // The loose comparison catches both null and undefined, and the row then has no second line. A
  // count of 0 is still shown.
  const size = member_count == null ? null : people(member_count, format);
  return (
    <Press
      accessibilityLabel={commaList([title, size])}
      onPress={() => openChatScreen(id)}
      style={styles.row}
    >
      <Avatar uri={avatar} name={title} seed={id} size={42} />
      <View style={styles.texts}>
        <ListTitle w="bold">{title}</ListTitle>
        {size !== null && (
          <Txt size={13} dim={3}>
            {size}
          </Txt>
        )}
      </View>
      <Icon name="next" size={18} color={theme.ink3} />
    </Press>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 60,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 8,
  },
  texts: { flex: 1, minWidth: 0 },
});
