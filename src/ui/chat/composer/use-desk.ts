import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { create } from 'zustand';
import { takeUnsent, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { MessageRecord } from '@/lib/records';
import { subscribeMessageUpdates, takeBackRefused, useStore } from '@/lib/store';
import { atSignOut } from '@/lib/store/session/session-memory';
import * as desks from './desk';
import { halfTextOf, keepHalfText } from './half-texts';

interface KeptDesk {
  desk: desks.Desk;
  /** Who reads what is private here: the user's role and the chat's choice. */
  readers: string;
}

/** By chat: half a text is there when its writer comes back. */
const useKept = create<Record<string, KeptDesk>>(() => ({}));
atSignOut(() => useKept.setState({}, true));
useKept.subscribe((now, before) => {
  for (const [chatId, { desk }] of Object.entries(now)) {
    if (desk !== before[chatId]?.desk) keepHalfText(chatId, desks.publicText(desk));
  }
});

/** What the last run of the app has left there. */
function deskLeft(chatId: string): desks.Desk {
  const text = halfTextOf(chatId);
  return text ? desks.deskWith(text) : desks.emptyDesk();
}

const nothing = desks.emptyDesk();

export function changeDesk(chatId: string, change: (desk: desks.Desk) => desks.Desk): void {
  const { readers = '', desk = deskLeft(chatId) } = useKept.getState()[chatId] ?? {};
  const next = change(desk);
  if (next !== desk) useKept.setState({ [chatId]: { readers, desk: next } });
}

/** A text that was begun elsewhere goes on in this chat's field. */
export const continueText = (chatId: string, text: string): void =>
  changeDesk(chatId, (now) => desks.joinLetter(now, text, 'after'));

interface Asked extends desks.Target {
  onClear: () => void;
}

/** What is being written in a chat. The screen says which message to answer or change, and hears when that is over. */
export function useDesk(chatId: string, { reply, editing, onClear }: Asked) {
  const desk = useKept((kept) => kept[chatId]?.desk ?? nothing);
  const change = (next: (now: desks.Desk) => desks.Desk) => changeDesk(chatId, next);

  const readers = useStore(({ chats }) => {
    const { role, private_to } = chats[chatId] ?? {};
    return `${role}:${private_to ?? 'staff'}`;
  });
  useLayoutEffect(() => {
    const kept = useKept.getState()[chatId];
    if (kept?.readers === readers) return;
    const now = kept ? desks.withoutSecrets(kept.desk) : deskLeft(chatId);
    useKept.setState({ [chatId]: { readers, desk: now } });
  }, [chatId, readers]);

  const before = useRef<desks.Target>({ reply: null, editing: null });
  const aim = useEffectEvent(() => {
    const from = before.current;
    before.current = { reply, editing };
    change((now) => desks.aim(now, from, before.current));
  });
  const editId = editing?.id;
  const replyId = reply?.id;
  useLayoutEffect(() => aim(), [chatId, editId, replyId]);
  useEffect(() => {
    // Asked anew: since this was drawn, the desk may have followed the screen.
    const { letter, edit } = useKept.getState()[chatId]?.desk ?? nothing;
    if (edit?.message.id !== editId && editId !== undefined) onClear();
    else if (letter.reply?.id !== replyId && replyId !== undefined) onClear();
  }, [chatId, desk, editId, replyId, onClear]);

  useEffect(() => {
    const renew = (message: MessageRecord) =>
      changeDesk(chatId, (now) => desks.renewMessage(now, message));
    useStore.getState().msgs[chatId]?.forEach(renew); // it may have changed while nobody looked
    return subscribeMessageUpdates(chatId, renew, () => undefined);
  }, [chatId]);

  return { desk, change };
}

/** What the server refuses for good comes back to the field, if there is one and it is free. */
export function useRefusedTexts(chatId: string, hasField: boolean): void {
  useEffect(() => {
    if (!hasField) return undefined;
    return takeBackRefused(chatId, (message) => {
      const { reply_to } = message;
      const held = useStore.getState().msgs[chatId] ?? [];
      const reply = held.find(({ seq }) => seq !== null && seq === reply_to) ?? null;
      if (reply_to !== null && !reply) return false; // it would answer nothing any more
      const before = useKept.getState()[chatId]?.desk;
      changeDesk(chatId, (now) => desks.takeBack(now, message, reply));
      return useKept.getState()[chatId]?.desk !== before;
    });
  }, [chatId, hasField]);
}

/** In a private chat: what its writer had still to send when the team approved the request for it. */
export function useUnsentTexts(chatId: string, hasField: boolean): void {
  const isWaiting = useOwnPrivateRequestsStore(({ unsent }) => chatId in unsent);
  useEffect(() => {
    if (!isWaiting || !hasField) return;
    const text = takeUnsent(chatId).join('\n');
    changeDesk(chatId, (now) => desks.joinLetter(now, text, 'before'));
  }, [chatId, hasField, isWaiting]);
}
