/*
 * Turns one row of a chat's timeline into its element: a message, an empty space, a day heading or
 * the divider above unread messages. Values shared by the message rows come through
 * `RowsFrameContext`, so a provider must stand above the list. A message is drawn either as a
 * light sketch or as the full row with menu and actions, and both get the same outline props. The
 * still variant goes down the same path with `isStill` set.
 */
import { createContext, type RefObject, useContext } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { dayLabel } from '@/i18n/format';
import { isPrivateMessage } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { retry } from '@/lib/store';
import { columns, RowGuard, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import type { QuickReactionsHandle } from '../message/bubble-props';
import { MessageSketch, type MessageSketchProps } from '../message/MessageSketch';
import { NoticePill } from '../message/NoticePill';
import type { ConversationRights } from './conversation-rights';
import { MenuMessageRow, type OpenMenu } from './menu';
import { useIsSketched } from './sketches';
import type { MessageRow, TimelineRow } from './timeline-rows';

/** What all message rows of a chat share. */
export interface RowsFrame {
  chatId: string;
  myId: string;
  rights: ConversationRights;
  quickReactions: RefObject<QuickReactionsHandle | null>;
  onMenu: OpenMenu;
  /**
   * Handed to a row only where the user may send; otherwise the row gets undefined.
   */
  onReply: (message: MessageRecord) => void;
  onReact: (message: MessageRecord, key: string | null) => void;
  onJumpTo: (seq: number) => void;
  /**
   * Withheld from private messages, still rows, saved messages and protected chats.
   */
  onName: (message: MessageRecord) => void;
}

/** A context, because the list doesn't redraw its rows when these values change. */
export const RowsFrameContext = createContext<RowsFrame | null>(null);

export const drawRow = (row: TimelineRow) => <TimelineRowView row={row} />;
/** Looks the same, but doesn't react to touches. */
export const drawStillRow = (row: TimelineRow) => (
  <TimelineRowView key={row.key} row={row} isStill />
);

/**
 * Message rows alone are wrapped in a `RowGuard`.
 */
function TimelineRowView({ row, isStill }: { row: TimelineRow; isStill?: boolean }) {
  if (row.type === 'msg') {
    return (
      <RowGuard of={row}>
        <Message row={row} isStill={isStill} />
      </RowGuard>
    );
  }
  if (row.type === 'space') return <View style={{ height: row.height }} />;
  // Whatever is not a message, space or day ends up as the unread divider, so a new row type needs
  // its own branch before this line.
  return row.type === 'day' ? <NoticePill {...HEADING}>{dayLabel(row.ts)}</NoticePill> : <Unread />;
}

/** One level below the chat's title. */
const HEADING = { role: 'heading', 'aria-level': 2 } as const;

/** Keyboard reading starts below this row. */
const UNREAD: object = { dataSet: { unread: '' } };

function Unread() {
  const { accent, accentSoft } = useTheme();
  return (
    <View {...UNREAD} style={[styles.unread, columns.text, { backgroundColor: accentSoft }]}>
      <Txt w="bold" size={13} color={accent} center {...HEADING}>
        {t('chat.unreadDivider')}
      </Txt>
    </View>
  );
}

function Message({ row, isStill }: { row: MessageRow; isStill?: boolean }) {
  const frame = useContext(RowsFrameContext);
  // Must stay above the early return, since hooks have to run in the same order on each render.
  const isSketched = useIsSketched(row.key, row.m);
  if (!frame) return null;
  const { chatId, rights } = frame;
  const { m } = row;
  const isPrivate = isPrivateMessage(m);
  // In a channel the user's own post counts as `mine` only if it is private: an own public post
  // gives true && (false || false), so false. Outside channels `row.own` decides alone.
  const outline: MessageSketchProps = {
    chatId,
    m,
    mine: row.own && (!rights.isChannel || isPrivate),
    showName: row.showName,
    showAvatar: row.showAvatar,
    mentionsMe: row.mentionsMe,
    isGroup: rights.isGroup,
    protectedContent: rights.protectedContent,
  };
  if (isSketched) return <MessageSketch {...outline} />;
  // One true condition among saved messages, protected content and a private message is enough to
  // take the name's action away.
  const hasSenderPage = !rights.plain && !rights.protectedContent && !isPrivate;
  return (
    <MenuMessageRow
      {...outline}
      lockedContent={rights.lockedContent}
      canReact={rights.canReact}
      quickReactions={frame.quickReactions}
      myId={frame.myId}
      jumpFlash
      measurement={isStill}
      onMenu={frame.onMenu}
      onReply={rights.canSend ? frame.onReply : undefined}
      onReact={frame.onReact}
      onRetry={(message) => retry(chatId, message)}
      onJumpTo={frame.onJumpTo}
      onName={hasSenderPage && !isStill ? frame.onName : undefined}
    />
  );
}

const styles = StyleSheet.create({
  unread: { marginVertical: 8, paddingVertical: 4 },
});
