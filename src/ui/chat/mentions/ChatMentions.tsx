/*
 * Shows a sheet with one page of mentions at a time, under day headings, with buttons in the
 * footer that move to newer or older pages. The hook supplies the page and its loading state,
 * while the store supplies what decides whether a row is marked unread. A pressed row passes its
 * `seq` to `onPick`. Loading, failure and an empty page each have their own display, and a page
 * that is already known stays on screen while it is fetched again.
 */
import { Fragment } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { clock, dayLabel, sameDay } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { errText } from '@/lib/error-texts';
import type { MessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { Button, CutText, Press, ResponsiveRow, Sheet, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { isUnreadMention } from '../viewport-rules';
import { useMentionPages } from './use-mention-pages';

interface ChatMentionsProps {
  id: string;
  open: boolean;
  /** Whether the timeline would show a message. */
  isShown: (message: MessageRecord) => boolean;
  onClose: () => void;
  /**
   * A press on a row calls only this, not `onClose`, so closing the sheet after a pick is up to
   * the parent.
   */
  onPick: (seq: number) => void;
}

/** All messages of a chat that mention the user, the newest first. */
export function ChatMentions({ id, open, isShown, onClose, onPick }: ChatMentionsProps) {
  // `page` and `failure` can both be set when a new fetch fails but an older copy of the page is
  // kept. The sheet then shows the rows and the retry button without the error text, which the
  // hook hands to `useErrorNotice`.
  const { page, failure, retry, goNewer, goOlder } = useMentionPages(id, open);
  const seqs = useStore((state) => state.unreadMentionSeqs[id]);
  // At a count of 0 no row is marked unread, whatever `seqs` still holds.
  const count = useStore((state) => state.chats[id]?.unread_mentions ?? 0);
  const isUnread = (m: MessageRecord) =>
    count > 0 && isUnreadMention({ m, mentionsMe: false }, { seqs, count });

  // Stays undefined until a page exists, which keeps "no mentions" apart from "still loading":
  // only an empty array shows that text. Messages without a `seq` are dropped because a jump needs
  // one.
  const messages = page?.messages.filter((message) => message.seq !== null && isShown(message));
  return (
    <Sheet
      open={open}
      onClose={onClose}
      accessibilityLabel={t('chat.allMentions')}
      footer={
        (goNewer || goOlder) && (
          <ResponsiveRow>
            {goNewer && <Leaf title={t('chat.newerMentions')} onPress={goNewer} />}
            {goOlder && <Leaf title={t('chat.olderMentions')} onPress={goOlder} />}
          </ResponsiveRow>
        )
      }
    >
      <Txt w="bold" size={17} accessibilityRole="header" style={styles.title}>
        {t('chat.allMentions')}
      </Txt>
      {messages?.map((message, index) => {
        // Undefined for the first row, which therefore gets a heading on every page. Messages from
        // Tuesday, Tuesday and Monday get headings above the first and the third.
        const above = messages[index - 1];
        const isNewDay = !above || !sameDay(above.created_at, message.created_at);
        return (
          <Fragment key={message.id}>
            {isNewDay && (
              <Txt size={12.5} dim={2} style={styles.day}>
                {dayLabel(message.created_at)}
              </Txt>
            )}
            <MentionRow message={message} isUnread={isUnread(message)} onPick={onPick} />
          </Fragment>
        );
      })}
      {messages?.length === 0 && <Word>{t('chat.noMentions')}</Word>}
      {!page && failure === null && <Waiting />}
      {failure !== null && (
        <View style={styles.failure}>
          {!page && <Word>{errText(failure)}</Word>}
          <Button title={t('common.tryAgain')} kind="secondary" small onPress={retry} />
        </View>
      )}
    </Sheet>
  );
}

const Leaf = ({ title, onPress }: { title: string; onPress: () => void }) => (
  <Button title={title} kind="secondary" onPress={onPress} style={styles.leaf} />
);

const Word = ({ children }: { children: string }) => (
  <Txt dim={2} center style={styles.word}>
    {children}
  </Txt>
);

function Waiting() {
  const theme = useTheme();
  return (
    <View style={styles.failure}>
      <ActivityIndicator color={theme.accent} />
      <Word>{t('chat.loadingHistory')}</Word>
    </View>
  );
}

interface MentionRowProps {
  message: MessageRecord;
  isUnread: boolean;
  onPick: (seq: number) => void;
}

function MentionRow({ message, isUnread, onPick }: MentionRowProps) {
  const theme = useTheme();
  const sender = localizeDisplayName(message.sender.name);
  // `||` rather than `??`, since a message without text gives an empty string after trimming, and
  // that must lead to the file label too.
  const snippet = message.text.trim() || t('admin.chat.fileId');
  const time = clock(message.created_at);
  return (
    <Press
      accessibilityLabel={t(isUnread ? 'chat.unreadMentionResult' : 'chat.mentionResult', {
        sender,
        snippet,
        time,
      })}
      onPress={() => message.seq !== null && onPick(message.seq)}
      style={styles.mention}
    >
      <View style={styles.head}>
        <Txt w="bold" numberOfLines={1} style={styles.sender}>
          {sender}
        </Txt>
        <Txt size={12.5} dim={2}>
          {time}
        </Txt>
        {isUnread && <View style={[styles.dot, { backgroundColor: theme.accent }]} />}
      </View>
      <CutText lines={2} textFlow="content">
        {snippet}
      </CutText>
    </Press>
  );
}

/**
 * `minWidth: 0` lets a long sender name shrink and be cut, so the time and the unread dot keep
 * their place in the row.
 */
const styles = StyleSheet.create({
  title: { paddingHorizontal: 20, paddingVertical: 8 },
  day: { paddingHorizontal: 20, paddingTop: 10 },
  mention: { minHeight: 56, justifyContent: 'center', paddingHorizontal: 20, paddingVertical: 8 },
  head: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  sender: { flex: 1, minWidth: 0 },
  dot: { width: 9, height: 9, borderRadius: 5 },
  word: { padding: 12 },
  failure: { alignItems: 'center', paddingVertical: 12 },
  leaf: { flex: 1 },
});
