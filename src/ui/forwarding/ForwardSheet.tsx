/*
 * Lists the places a message may be forwarded to and sends it to the one that is tapped. Targets
 * reads the chats from the store and draws the rows, and forwardTargets decides which chats
 * qualify. A tap goes back up to send in useForwarding, which calls forwardMessage, shows a toast
 * and closes the sheet. The sending state lives in ForwardSheet, above Targets, so it outlasts the
 * rows when m becomes null.
 */
import { useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { tellError } from '@/lib/checking';
import { isPrivateMessage, isProtectedChat } from '@/lib/private-messages';
import type { ChatRecord, MeRecord, MessageRecord } from '@/lib/records';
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
  const [sending, send] = useForwarding(fromId, onClose);
  // Compared by identity, so a send still running for an earlier message doesn't disable the rows
  // of the one shown now.
  const sendingTo = sending?.m === m ? sending.target : null;
  return (
    <Sheet
      open={m !== null}
      onClose={onClose}
      accessibilityLabel={t('ForwardSheet.forwardToForwardsheet')}
    >
      {m && <Targets m={m} fromId={fromId} sendingTo={sendingTo} send={send} />}
    </Sheet>
  );
}

interface Forwarding {
  m: MessageRecord;
  target: string;
}

/** Sends a message to one chat at a time, and closes the sheet after it. */
function useForwarding(fromId: string, onClose: () => void) {
  const [sending, setSending] = useState<Forwarding | null>(null);
  /** A ref, because a second tap may come before the rows are drawn as disabled. */
  const inHand = useRef<MessageRecord>(null);
  const send = async (m: MessageRecord, target: string, title: string) => {
    // Read at the tap, not at the last render, so that the checks below see the current chats.
    const { chats, me } = useStore.getState();
    // Only the same message is held back; another one may be sent while the first is still under
    // way. Private messages and protected chats end here without a toast.
    if (inHand.current === m || isPrivateMessage(m) || isProtectedChat(chats[fromId], fromId))
      return;
    inHand.current = m;
    setSending({ m, target });
    try {
      const isSaved = target === savedChat(me);
      // The row for saved messages carries an id built from the user's id. The chat to post to
      // comes from openSaved, which is called only once that row is chosen.
      await forwardMessage(isSaved ? await openSaved() : target, fromId, m);
      toast(
        isSaved
          ? t('ForwardSheet.savedToSavedMessages')
          : t('ForwardSheet.sentToForwardsheet', { title }),
      );
      onClose();
    } catch (error) {
      tellError(error);
    } finally {
      // Another message may have taken over during the wait. Its state must stay, or its rows
      // would become active too early.
      if (inHand.current === m) {
        inHand.current = null;
        setSending(null);
      }
    }
  };
  return [sending, send] as const;
}

/**
 * Empty while the user isn't known, which also hides the row for saved messages.
 */
const savedChat = (me: MeRecord | null) => (me ? `sv_${me.id}` : '');

interface TargetsProps {
  m: MessageRecord;
  fromId: string;
  sendingTo: string | null;
  send: (m: MessageRecord, target: string, title: string) => Promise<void>;
}

function Targets({ m, fromId, sendingTo, send }: TargetsProps) {
  const chats = useStore((state) => state.chats);
  const savedId = useStore(({ me }) => savedChat(me));
  const targets = useSteadyOrder(forwardTargets(Object.values(chats), m, fromId));

  // One send disables all rows, but only the row of its target is drawn as busy.
  const row = (chat: ListedChat) => (
    <ChatTarget
      key={chat.id}
      chat={chat}
      icon="forward"
      isBusy={sendingTo === chat.id}
      disabled={sendingTo !== null}
      onPress={() => void send(m, chat.id, listedTitle(chat))}
    />
  );

  // The saved row is built here because forwardTargets drops chats of kind 'saved'. It is left out
  // if the message comes from there; if no other target remains, the text at the end takes its
  // place.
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
  // Missing permissions allow everything, but once they exist the matching one must be exactly
  // true: with only text set to true, a text passes and a photo doesn't. In a chat with an
  // academy, members can't forward voice or video whatever the permissions say.
  const isForMembers = ({ academy_id: academy, member_perms: perms }: ChatRecord) =>
    !(academy && (kind === 'voice' || kind === 'video')) &&
    (!perms || perms[kind === 'text' ? 'text' : 'media'] === true);
  // The member rules are skipped for other roles. As filter makes a new array, sorting leaves the
  // caller's list alone; chats without last_at count as 0 and come last.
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
