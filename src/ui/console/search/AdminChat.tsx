import { StyleSheet, View } from 'react-native';
import { t, type TextKey } from '@/i18n';
import { clock, dayLabel, members } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { carryOut } from '@/lib/carry-out';
import { usePlatformStaff } from '@/lib/features';
import type { ReviewedMessage } from '@/lib/records';
import { toast } from '@/lib/toast';
import { ConsolePage } from '../../common/ConsolePage';
import { Button, Facts, legible, showDialog, Txt, useChanges } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { ConsoleCard } from '../ConsoleCard';
import { ConsolePages } from '../ConsolePages';
import { type Review, useReview } from './use-review';

const cardsOf = ({ messages }: Review) =>
  messages.filter(({ kind }) => kind !== 'deleted' && kind !== 'system');

interface AdminChatProps {
  id: string;
  /** The message to show. */
  seq?: number;
}

/** Any community's messages, for staff who investigate. Nothing is stored on the device. */
export function AdminChat({ id, seq }: AdminChatProps) {
  const review = useReview(usePlatformStaff() ? id : null, seq);
  const { loaded, show } = review;
  const [deleting, change] = useChanges();
  const page = loaded.kind === 'ready' ? loaded.value : undefined;
  const count = page?.chat.member_count;
  const target = page ? cardsOf(page).findIndex((message) => message.seq === seq) : -1;

  const drop = ({ seq: dropped }: ReviewedMessage) => {
    void change(
      String(dropped),
      () => carryOut('DELETE /admin/chats/:id/messages/:seq', { id, seq: dropped }),
      {
        done: (_, stays) => {
          if (stays()) toast(t('admin.chat.deletedId'));
          show((all) => ({ ...all, messages: all.messages.filter((one) => one.seq !== dropped) }));
        },
      },
    );
  };
  const askToDrop = (message: ReviewedMessage) =>
    showDialog(t('admin.chat.deleteMessageId'), t('admin.chat.thisWillDeleteTheMessageForAllId'), [
      { text: t('admin.chat.cancelId'), style: 'cancel' },
      { text: t('admin.chat.deleteId'), style: 'destructive', onPress: () => drop(message) },
    ]);

  return (
    <ConsolePage
      title={page?.chat.title || t('admin.chat.communityReviewId')}
      subtitle={
        typeof count === 'number'
          ? t('admin.chat.adminReviewId', {
              arg1: members(count),
              arg2: page?.chat.visibility === 'private' ? t('admin.chat.privateId') : '',
            })
          : undefined
      }
    >
      <ConsolePages
        pages={review}
        itemsOf={cardsOf}
        more={t('admin.chat.olderMessagesId')}
        keyOf={(message) => String(message.seq)}
        none={
          page?.messages.length === 0
            ? { icon: 'chats', title: t('admin.chat.noMessagesId') }
            : null
        }
        state={deleting}
        startAt={target > 0 ? target : undefined}
      >
        {(message) => (
          <MessageCard
            message={message}
            isTarget={message.seq === seq}
            isDeleting={deleting.has(String(message.seq))}
            onDelete={() => void askToDrop(message)}
          />
        )}
      </ConsolePages>
    </ConsolePage>
  );
}

/** Text and lesson messages need no label. */
const KINDS = new Map<string, TextKey>([
  ['image', 'admin.chat.image'],
  ['video', 'admin.chat.videoId'],
  ['voice', 'admin.chat.voiceMessageId'],
  ['file', 'admin.chat.fileId'],
  ['gif', 'admin.chat.gifId'],
  ['sticker', 'admin.chat.stickerId'],
  ['poll', 'admin.chat.pollId'],
  ['signal', 'admin.chat.signalId'],
  ['promo', 'admin.chat.adId'],
]);

interface MessageCardProps {
  message: ReviewedMessage;
  isTarget: boolean;
  isDeleting: boolean;
  onDelete: () => void;
}

function MessageCard({ message, isTarget, isDeleting, onDelete }: MessageCardProps) {
  const theme = useTheme();
  const { kind, sender, created_at: at, text } = message;
  const name = sender ? localizeDisplayName(sender.name) : '';
  const label = KINDS.get(kind);
  return (
    <ConsoleCard
      isWanted={isTarget}
      actions={
        <Button
          small
          kind="danger"
          title={t('admin.chat.deleteMessage')}
          about={name}
          loading={isDeleting}
          onPress={onDelete}
          style={styles.delete}
        />
      }
    >
      <View style={styles.head}>
        <Txt
          w="bold"
          numberOfLines={1}
          color={legible(theme.accent, theme.surface)}
          style={styles.name}
        >
          {name}
        </Txt>
        <Facts size={12.5} dim={3} of={[dayLabel(at), clock(at)]} />
      </View>
      {label && <Txt dim={2}>{`[${t(label)}]`}</Txt>}
      {text ? <Txt textFlow="content">{text}</Txt> : null}
    </ConsoleCard>
  );
}

const styles = StyleSheet.create({
  head: { flexDirection: 'row', flexWrap: 'wrap', alignItems: 'center', columnGap: 8 },
  name: { flexGrow: 1, maxWidth: '100%' },
  delete: { alignSelf: 'flex-start', borderRadius: radius.m },
});
