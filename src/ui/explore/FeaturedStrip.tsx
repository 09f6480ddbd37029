/*
 * Lays out communities as a horizontal strip of coloured cards. Each card finds out for itself
 * whether the user is a member, which decides its label, and passes that on when pressed. The
 * strip merges it into the chat record, so the parent's single handler can tell opening from
 * joining.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, people } from '@/i18n/format';
import { chatTitle } from '@/i18n/server';
import type { ListedChatRecord } from '@/lib/records';
import { ChipStrip, CutText, Press, Txt, underWhite } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { cardColour } from './found';
import { useIsMember } from './use-is-member';

interface FeaturedStripProps {
  chats: readonly ListedChatRecord[];
  /** The community that the user is joining. */
  joining: string | null;
  /**
   * The record's `joined` is replaced by what the card knew at the press, which may differ from
   * the value in the list.
   */
  onPress: (chat: ListedChatRecord) => void;
}

/** Communities side by side. A press joins one. */
export const FeaturedStrip = ({ chats, joining, onPress }: FeaturedStripProps) => (
  <ChipStrip contentContainerStyle={styles.strip}>
    {chats.map((chat) => (
      <FeaturedCard
        key={chat.id}
        chat={chat}
        isJoining={joining === chat.id}
        onPress={(joined) => onPress({ ...chat, joined })}
      />
    ))}
  </ChipStrip>
);

interface FeaturedCardProps {
  chat: ListedChatRecord;
  /**
   * Only marks the card as busy; the press itself is not disabled here.
   */
  isJoining: boolean;
  onPress: (joined: boolean) => void;
}

function FeaturedCard({ chat, isJoining, onPress }: FeaturedCardProps) {
  const theme = useTheme();
  const isMember = useIsMember(chat);
  // Used both as the background beneath white text and as the text colour on the white label, so
  // both depend on its contrast with white.
  const colour = underWhite(theme, cardColour(chat, theme.accent));
  const title = chatTitle(chat);
  const count = people(chat.member_count, chat.format);
  const action = t(isMember ? 'explore.openExplore' : 'explore.joinExplore');
  // While joining, the label turns transparent instead of being removed, so it keeps its size and
  // the spinner can lie over it without the card shifting. An empty `about` leaves out its line.
  return (
    <Press
      id={`featured-${chat.id}`}
      accessibilityLabel={commaList([action, title, chat.about, count])}
      accessibilityState={{ busy: isJoining }}
      onPress={() => onPress(isMember)}
      style={[styles.card, { backgroundColor: colour }]}
    >
      <CutText lines={2} w="bold" size={17} color={WHITE}>
        {title}
      </CutText>
      {chat.about ? (
        <CutText lines={3} size={13} color={WHITE}>
          {chat.about}
        </CutText>
      ) : null}
      <View style={styles.foot}>
        <Txt size={12.5} color={WHITE} style={styles.count}>
          {count}
        </Txt>
        <View style={styles.action}>
          <Txt w="bold" size={13.5} color={isJoining ? 'transparent' : colour}>
            {action}
          </Txt>
          {isJoining && (
            <ActivityIndicator size="small" color={colour} style={StyleSheet.absoluteFill} />
          )}
        </View>
      </View>
    </Press>
  );
}

/**
 * The components above read this only when they render, after the module has loaded. The styles
 * below read it at once, so it has to stay above them.
 */
const WHITE = '#ffffff';

const styles = StyleSheet.create({
  strip: { alignItems: 'stretch', gap: 12 },
  card: { width: 236, minHeight: 178, borderRadius: radius.l, padding: 14, gap: 6 },
  foot: {
    flexGrow: 1,
    flexDirection: 'row',
    alignItems: 'flex-end',
    justifyContent: 'space-between',
    gap: 8,
  },
  count: { flexShrink: 1 },
  action: {
    borderRadius: radius.s,
    paddingHorizontal: 12,
    paddingVertical: 4,
    backgroundColor: WHITE,
  },
});
