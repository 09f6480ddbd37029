/*
 * Draws one row of a chat list from plain data, without subscribing to any chat. The texts are
 * worked out once and used twice: for the visible parts and for a single spoken label on the whole
 * row. `marksOf` gives the icons beside the title along with their spoken words, while the
 * picture, the caption and the preview are left to their own components.
 */
import { memo, useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { commaList, labelled, listTime } from '@/i18n/format';
import { countPerfChatRowRender } from '@/lib/perf';
import { Pill } from '../kit/buttons/Pill';
import { Press, type PressProps } from '../kit/buttons/Press';
import { underWhite } from '../kit/look/fills';
import { Icon } from '../kit/look/Icon';
import type { IconName } from '../kit/look/Pictogram';
import { useInterfaceScale, useTheme } from '../kit/look/theme';
import { columns } from '../kit/screen/columns';
import { ListTitle } from '../kit/text/ListTitle';
import { Txt, useLineHeight } from '../kit/text/Txt';
import { UnreadBadge } from '../kit/UnreadBadge';
import { BrandCaption } from './BrandCaption';
import { ChatPicture } from './ChatPicture';
import { ChatPreview } from './ChatPreview';
import { type ListedChat, listedTitle, previewOf, senderOf } from './listed-chat';

export interface ChatListRowProps {
  chat: ListedChat;
  /** The row's id in the page, so that the focus can return to it. */
  id?: string;
  /** Replaces the preview of a chat without messages. */
  academy?: string | null;
  /**
   * Lines of the title and preview together: with 3, the preview gets two lines, otherwise one.
   */
  lines?: 2 | 3;
  /** A label below the preview, such as the chat's folder. */
  tag?: string | null;
  /** Keeps the preview out of the text cache. */
  sensitive?: boolean;
  /** The id that determines the colour of a made-up chat. */
  seed?: string;
  /**
   * Without this and `onLongPress` the row is disabled, even if `onPressIn` is given.
   */
  onPress?: PressProps['onPress'];
  onPressIn?: PressProps['onPressIn'];
  onLongPress?: PressProps['onLongPress'];
}

const TITLE = 16;
/**
 * The highest count shown in full: 999 stays 999, and 1000 becomes "999+".
 */
const MOST_SHOWN = 999;
/**
 * A space that doesn't collapse stands in for an empty preview, so that the row keeps its second
 * line.
 */
const KEEPS_LINE = '\u00a0';

interface Mark {
  name: IconName;
  size: number;
  isAccent?: boolean;
  /** For screen readers. Missing on private chats, since the line below the title says it. */
  spoken?: string;
}

/**
 * The marks come in the order they are shown. A support chat gets the lock in place of the
 * channel's megaphone, never both. Names must differ within a row, because they serve as React
 * keys.
 */
function marksOf(chat: ListedChat): Mark[] {
  const marks: (Mark | false)[] = [
    (!!chat.official || !!chat.brand?.verified) && {
      name: 'verified',
      size: 15,
      isAccent: true,
      spoken: t('verify.verifiedAccountIndex'),
    },
    chat.support
      ? { name: 'lock', size: 13, isAccent: true }
      : chat.format === 'channel' && {
          name: 'megaphone',
          size: 13,
          spoken: t('welcome.channelWelcome'),
        },
    !!chat.muted && { name: 'bellOff', size: 13, spoken: t('chat.info.mutedId') },
  ];
  // Drops exactly `false`, which is why the conditions above turn their values into booleans
  // first: an undefined one would stay in the list and break the rendering.
  return marks.filter((mark) => mark !== false);
}

export const ChatListRow = memo(function ChatListRow({
  chat,
  id,
  academy,
  lines = 2,
  tag,
  sensitive = false,
  seed = chat.id,
  onPress,
  onPressIn,
  onLongPress,
}: ChatListRowProps) {
  const theme = useTheme();
  // Part of the caption's key, together with the title and the brand. `BrandCaption` measures its
  // text on mount, so a change in any of these has to remount it, or it would keep the old widths.
  const scale = useInterfaceScale();
  // The height given to each mark, which centres it on the first line even when the title wraps to
  // two.
  const titleLine = useLineHeight(TITLE);
  // Follows the text size, so that the circle grows with the @ inside it.
  const mentionSide = useLineHeight(14);
  // Has no dependency list on purpose of counting: it runs after each render of the row, and
  // renders that `memo` skips aren't counted.
  useEffect(() => countPerfChatRowRender(chat.id));

  const link = theme.dark ? theme.accent : theme.mineLink;
  const { support, unread = 0, unread_mentions: mentions = 0 } = chat;
  const title = listedTitle(chat);
  // With large text, a single line would hold too little of the title: a scale of 1.25 allows two
  // lines, 1.2 still one.
  const titleLines = scale >= 1.25 ? 2 : 1;
  // A support chat shows its group below the title instead of a brand name.
  const brand = support ? undefined : chat.brand?.name;
  const isLive = !!chat.room?.live;
  const time = listTime(chat.last_at);
  const sender = senderOf(chat);
  const preview = previewOf(chat, academy);
  // A string above the limit, a number up to it; both the badge and the spoken label take it.
  const count = unread > MOST_SHOWN ? `${MOST_SHOWN}+` : unread;

  const marks = marksOf(chat);
  const group = support && t('private.supportGroup', { group: support.parent.title });
  // The label replaces what a screen reader would gather from the parts, so whatever the row shows
  // has to be added here too. Parts that don't apply are falsy entries. The sender already ends in
  // a colon and a space, so it is joined to the preview directly instead of being an entry of its
  // own.
  const spoken = [
    title,
    brand,
    ...marks.map((mark) => mark.spoken),
    isLive && t('chats.liveChats'),
    group,
    sender + preview,
    time,
    unread > 0 && labelled(t('chat.unreadDivider'), count),
    mentions > 0 && t('chat.allMentions'),
    chat.pinned && t('chats.pinned'),
    tag,
  ];

  // The end of the preview line has room for one state: an unread badge wins over the pin, and the
  // pin also gives way to a mention. A pinned chat with 3 unread messages therefore shows just the
  // badge, though its label still says that it is pinned.
  return (
    <Press
      id={id}
      haptic={false}
      dim={false}
      disabled={!onPress && !onLongPress}
      onPress={onPress}
      onPressIn={onPressIn}
      onLongPress={onLongPress}
      accessibilityLabel={commaList(spoken)}
      style={[
        columns.text,
        styles.row,
        lines === 3 && styles.tall,
        { backgroundColor: theme.surface },
      ]}
    >
      <ChatPicture chat={chat} seed={seed} size={56} />
      <View style={[styles.column, { borderBottomColor: theme.line }]}>
        <View style={styles.firstLine}>
          <View style={styles.title}>
            {brand ? (
              <BrandCaption
                key={JSON.stringify([title, brand, scale])}
                name={brand}
                title={title}
                lines={titleLines}
              />
            ) : (
              <ListTitle w="bold" size={TITLE} numberOfLines={titleLines} style={styles.shrinks}>
                {title}
              </ListTitle>
            )}
            {marks.map(({ name, size, isAccent }) => (
              <View key={name} style={[styles.mark, { height: titleLine }]}>
                <Icon name={name} size={size} color={isAccent ? theme.accent : theme.ink3} />
              </View>
            ))}
          </View>
          {time ? (
            <Txt size={13} dim={2} numberOfLines={1} style={styles.time}>
              {time}
            </Txt>
          ) : null}
        </View>
        {group ? (
          <ListTitle size={12.5} color={link}>
            {group}
          </ListTitle>
        ) : null}
        <View style={styles.line}>
          <ChatPreview
            sender={sender}
            senderColor={link}
            text={preview || KEEPS_LINE}
            lines={lines === 3 ? 2 : 1}
            sensitive={sensitive}
          />
          {mentions > 0 && (
            <View
              style={[
                styles.mention,
                {
                  width: mentionSide,
                  height: mentionSide,
                  borderRadius: mentionSide / 2,
                  backgroundColor: theme.accentSoft,
                },
              ]}
            >
              <Txt w="bold" size={14} color={link} center>
                @
              </Txt>
            </View>
          )}
          {unread > 0 ? (
            <UnreadBadge value={count} muted={chat.muted} />
          ) : chat.pinned && mentions === 0 ? (
            <Icon name="pin" size={16} color={theme.ink3} />
          ) : null}
        </View>
        {tag || isLive ? (
          <View style={styles.pills}>
            {tag ? <Pill text={tag} /> : null}
            {isLive && (
              <Pill
                text={t('chats.liveChats')}
                color={theme.accentInk}
                bg={underWhite(theme, theme.accent)}
              />
            )}
          </View>
        ) : null}
      </View>
    </Press>
  );
});

/**
 * The `minWidth: 0` on the column and the title lets long texts shrink and be cut instead of
 * pushing the time and the badge out of the row.
 */
const styles = StyleSheet.create({
  row: { minHeight: 74, flexDirection: 'row', alignItems: 'center', gap: 12, paddingStart: 14 },
  tall: { minHeight: 82 },
  column: {
    flex: 1,
    minWidth: 0,
    alignSelf: 'stretch',
    justifyContent: 'center',
    paddingVertical: 8,
    paddingEnd: 14,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
  firstLine: { flexDirection: 'row', alignItems: 'baseline', gap: 8 },
  line: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  title: { flex: 1, minWidth: 0, flexDirection: 'row', gap: 4 },
  /** Beside the first line. */
  mark: { justifyContent: 'center' },
  shrinks: { flexShrink: 1 },
  time: { maxWidth: '44%' },
  mention: {
    alignItems: 'center',
    justifyContent: 'center',
  },
  pills: { flexDirection: 'row', gap: 6, marginTop: 4 },
});
