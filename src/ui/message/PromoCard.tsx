/*
 * Draws a card that presents another chat: a tag with the kind of chat, then picture, title and
 * facts, a short description and a strip that looks like a button. The whole card is one press
 * target that opens the chat, so the strip has no handler of its own. Everything comes from the
 * message's media record, and nothing is loaded for the text.
 */
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n';
import { people } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { mediaUrl } from '@/lib/media';
import type { MessageMediaRecord } from '@/lib/records';
import { openScreen } from '../common/open-screen';
import { Avatar, Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';

/** An advertisement for another chat. */
export function PromoCard({ md, mine }: { md: MessageMediaRecord; mine: boolean }) {
  const theme = useTheme();
  // The card takes 72% of the window, up to 280: a window of 360 gives 259, while 400 would give
  // 288 and is held at 280.
  const window = useWindowDimensions();
  // The id both opens the chat and seeds the avatar. Its default replaces undefined, but not null.
  const { chat_id: chatId = '', format, title, avatar_key: picture, handle, about } = md;
  const ink = mine ? theme.mineInk : theme.ink;
  // Secondary text is faded ink on the user's own bubble, and dimmed by `Txt` elsewhere. A `style`
  // written after this spread replaces the one in it, which is why the line beside the tag names
  // `styles.quiet` again.
  const quiet = mine ? { color: ink, style: styles.quiet } : ({ dim: 2 } as const);
  // Any format other than 'channel', a missing one included, gets the second label.
  const kind = t(format === 'channel' ? 'welcome.channelWelcome' : 'admin.communitiesSearch');
  // The loose comparison catches both null and undefined, so a count of 0 is still shown.
  const count = md.member_count == null ? null : people(md.member_count, format);
  const facts = [count, handle && `@${handle}`].filter(Boolean).join(' · ');
  return (
    <Press
      haptic={false}
      onPress={() => openScreen('group', chatId)}
      style={[
        styles.card,
        {
          width: Math.min(280, Math.round(0.72 * window.width)),
          backgroundColor: mine ? 'rgba(0,0,0,0.07)' : theme.surface2,
        },
      ]}
    >
      <View style={styles.body}>
        <View style={styles.row}>
          <View style={[styles.tag, { backgroundColor: theme.gold }]}>
            <Txt w="bold" size={10.5} color="#1B1B1B">
              {t('admin.chat.adId')}
            </Txt>
          </View>
          <Txt size={12} {...quiet} style={[styles.words, mine && styles.quiet]}>
            {kind + (md.paid ? t('Bubble.subscriptionRequiredBubble') : '')}
          </Txt>
        </View>
        <View style={styles.row}>
          <Avatar
            size={46}
            uri={picture ? mediaUrl(picture) : null}
            name={title || '?'}
            seed={chatId}
          />
          <View style={styles.words}>
            <Txt w="bold" size={15.5} numberOfLines={1} color={ink} style={styles.flush}>
              {title}
            </Txt>
            {facts !== '' && (
              <Txt size={12} numberOfLines={1} {...quiet}>
                {LRM + facts}
              </Txt>
            )}
          </View>
        </View>
        {!!about && (
          <Txt size={13.5} numberOfLines={3} color={ink} textFlow="content">
            {about}
          </Txt>
        )}
      </View>
      <View style={[styles.open, { backgroundColor: underWhite(theme, theme.accent) }]}>
        <Txt w="bold" size={14} color={theme.accentInk} center>
          {t('Bubble.openCommunityBubble')}
        </Txt>
      </View>
    </Press>
  );
}

/**
 * `words` may shrink, so a long title is cut off beside the avatar instead of widening the row.
 */
const styles = StyleSheet.create({
  card: { maxWidth: '100%', borderRadius: 12, overflow: 'hidden' },
  body: { padding: 10, gap: 8 },
  row: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  tag: { borderRadius: 5, paddingHorizontal: 6 },
  words: { flexShrink: 1 },
  flush: { paddingHorizontal: 0 },
  quiet: { opacity: 0.7 },
  open: { minHeight: 36, justifyContent: 'center', paddingHorizontal: 10 },
});
