/*
 * Lists the chats that can be advertised in the current one and posts the chosen one with an
 * optional text. A tap on a row calls `send`, which hands the request to `useChange` together with
 * what follows it. While a request runs, all rows are disabled and the one tapped is shown as
 * busy.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import { posted } from '@/lib/posted';
import { isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord } from '@/lib/records';
import { isTeam } from '@/lib/rights';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { ChatTarget } from '../chat-row';
import { Input, Sheet, Txt, useChange } from '../kit';

interface PromoSheetProps {
  open: boolean;
  /** The chat that the advertisement is posted in. */
  chatId: string;
  onClose: () => void;
}

const LONGEST_TEXT = 300;

/** Advertises another community in a chat. */
export function PromoSheet({ open, chatId, onClose }: PromoSheetProps) {
  // While the sheet is closed the selector gives the same null each time, so changes to the chats
  // don't render it again.
  const chats = useStore((state) => (open ? state.chats : null));
  const [text, setText] = useState('');
  // Isn't reset when a request ends, so a row is busy only if `isSending` is true as well.
  const [sending, setSending] = useState<string | null>(null);
  const [isSending, change] = useChange();

  const send = (target: string) => {
    const post = () => {
      setSending(target);
      // A text of spaces alone trims to an empty string and becomes undefined. The check passed to
      // `posted` needs both the advertised chat and the text of a message to agree with this body.
      const body = { chat: target, text: text.trim() || undefined };
      return once(
        'POST /chats/:id/promo',
        { id: chatId, body },
        posted(
          `promo of ${target}`,
          chatId,
          (message, sent) =>
            message.media?.chat_id === sent.body.chat && sameText(message.text, sent.body.text),
        ),
      );
    };
    const done = () => {
      setText('');
      onClose();
      toast(t('chat.adSentId'));
    };
    // Only `done` clears the text, so what was typed is kept when the outcome is in doubt.
    void change(post, { done, inDoubt: onClose });
  };

  const targets = promoTargets(Object.values(chats ?? {}), chatId);
  return (
    <Sheet
      open={open}
      onClose={onClose}
      keyboardAware
      accessibilityLabel={t('chat.promoteAnotherCommunityId')}
    >
      <View style={styles.head}>
        <Txt w="bold" size={17} accessibilityRole="header">
          {t('chat.promoteAnotherCommunityId')}
        </Txt>
        <Txt size={13} dim={2}>
          {t('chat.membersSeeACardLabeledAdWithId')}
        </Txt>
        <Input
          value={text}
          onChangeText={setText}
          placeholder={t('chat.adTextOptionalId')}
          maxLength={LONGEST_TEXT}
        />
      </View>
      {targets.map((chat) => (
        <ChatTarget
          key={chat.id}
          chat={chat}
          sub={partIn(chat.role)}
          icon="megaphone"
          isBusy={isSending && sending === chat.id}
          disabled={isSending}
          onPress={() => send(chat.id)}
        />
      ))}
      {targets.length === 0 && (
        <Txt dim={2} style={styles.head}>
          {t('chat.theresNoOtherCommunityToPromoteId')}
        </Txt>
      )}
    </Sheet>
  );
}

function partIn(role: ChatRecord['role']): string {
  if (role === 'owner') return t('chat.youreTheOwnerId');
  return t(role === 'admin' ? 'chat.youreAnAdminId' : 'chat.publicCommunityId');
}

/** Communities that can be advertised: the user's own first, then by latest activity. */
function promoTargets(chats: readonly ChatRecord[], chatId: string): ChatRecord[] {
  // Own chats come first whatever their age. Within each group the later `last_at` wins, and a
  // missing one counts as 0: an own chat at 100 precedes someone else's at 900, which precedes one
  // without a time. `filter` makes a new array, so sorting it leaves the caller's in order.
  const isOwn = ({ role }: ChatRecord) => role === 'owner';
  return chats
    .filter(
      (chat) =>
        chat.id !== chatId &&
        chat.kind !== 'saved' &&
        chat.kind !== 'dm' &&
        !isProtectedChat(chat, chat.id) &&
        (isTeam(chat) || chat.visibility !== 'private'),
    )
    .sort((a, b) =>
      isOwn(a) === isOwn(b) ? (b.last_at ?? 0) - (a.last_at ?? 0) : isOwn(a) ? -1 : 1,
    );
}

const styles = StyleSheet.create({
  head: { paddingHorizontal: 20, paddingVertical: 8, gap: 8 },
});
