import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { tellError } from '@/lib/checking';
import { isPrivateMessage, isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord, MessageRecord } from '@/lib/records';
import { openSaved, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { ChatTarget, type ListedChat, listedTitle } from '../chat-row';
import { Sheet, Txt, useSteadyOrder } from '../kit';
import { forwardMessage } from './forward';

export interface ForwardSheetProps {
  /** The message to forward; null while the sheet is closed. */
  m: MessageRecord | null;
  /** The chat it comes from; '' when there is none. */
  fromId: string;
  onClose: () => void;
}

/** Lets the user choose where to forward a message: their saved messages or a chat. */
export function ForwardSheet({ m, fromId, onClose }: ForwardSheetProps) {
  return (
    <Sheet
      open={m !== null}
      onClose={onClose}
      accessibilityLabel={t('ForwardSheet.forwardToForwardsheet')}
    >
      {m && <Targets m={m} fromId={fromId} onClose={onClose} />}
    </Sheet>
  );
}

function Targets({ m, fromId, onClose }: ForwardSheetProps & { m: MessageRecord }) {
  const chats = useStore((state) => state.chats);
  const myId = useStore((state) => state.me?.id);
  const [sendingTo, setSendingTo] = useState<string | null>(null);
  /** A ref, because a second tap may come before the rows are drawn as disabled. */
  const isSending = useRef(false);
  const savedId = myId ? `sv_${myId}` : '';
  const targets = useSteadyOrder(forwardTargets(Object.values(chats), m, fromId));

  const send = async (target: string, title: string) => {
    if (isSending.current || isPrivateMessage(m) || isProtectedChat(chats[fromId], fromId)) return;
    isSending.current = true;
    setSendingTo(target);
    try {
      const id = target === savedId ? await openSaved() : target;
      await forwardMessage(id, fromId, m);
      toast(
        target === savedId
          ? t('ForwardSheet.savedToSavedMessages')
          : t('ForwardSheet.sentToForwardsheet', { title }),
      );
      onClose();
    } catch (error) {
      tellError(error);
    } finally {
      isSending.current = false;
      setSendingTo(null);
    }
  };

  const row = (chat: ListedChat) => (
    <ChatTarget
      key={chat.id}
      chat={chat}
      icon="forward"
      isBusy={sendingTo === chat.id}
      disabled={sendingTo !== null}
      onPress={() => void send(chat.id, listedTitle(chat))}
    />
  );

  return (
    <>
      <Txt w="bold" size={16} accessibilityRole="header" style={styles.heading}>
        {t('ForwardSheet.forwardToForwardsheet')}
      </Txt>
      {savedId !== '' && savedId !== fromId && row({ id: savedId, kind: 'saved', title: '' })}
      {targets.map(row)}
      {targets.length === 0 && savedId === fromId && (
        <Txt dim={2} style={styles.heading}>
          {t('ForwardSheet.thereAreNoCommunitiesYouCanPostForwardsheet')}
        </Txt>
      )}
    </>
  );
}

/** The chats in which the user may post such a message, the latest first. */
export function forwardTargets(
  chats: readonly ChatRecord[],
  { kind }: MessageRecord,
  fromId: string,
): ChatRecord[] {
  const isForMembers = ({ academy_id: academy, member_perms: perms }: ChatRecord) =>
    !(academy && (kind === 'voice' || kind === 'video')) &&
    (!perms || perms[kind === 'text' ? 'text' : 'media'] === true);
  return chats
    .filter(
      (chat) =>
        chat.id !== fromId &&
        chat.kind !== 'saved' &&
        chat.kind !== 'dm' &&
        !!chat.role &&
        !isProtectedChat(chat, chat.id) &&
        !chat.write_banned &&
        chat.can_post !== false &&
        (chat.role !== 'member' || isForMembers(chat)),
    )
    .sort((a, b) => (b.last_at ?? 0) - (a.last_at ?? 0));
}

const styles = StyleSheet.create({
  heading: { paddingHorizontal: 20, paddingVertical: 8 },
});
