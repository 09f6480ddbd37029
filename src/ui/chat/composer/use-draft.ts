import { useEffect, useEffectEvent, useLayoutEffect, useRef } from 'react';
import { create } from 'zustand';
import { takeUnsent, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { MessageRecord } from '@/lib/records';
import { subscribeMessageUpdates, takeBackEdits, takeBackRefused, useStore } from '@/lib/store';
import { atSignOut } from '@/lib/store/session/session-memory';
import * as drafts from './draft';
import { followEnds, keptDraft, keepDraft, NOTHING } from './kept-drafts';

interface KeptDraft {
  draft: drafts.Draft;
  /** Who reads what is private here: the user's role and the chat's choice. */
  readers: string;
}

/** By chat: half a text is there when its writer comes back. */
const useKept = create<Record<string, KeptDraft>>(() => ({}));
atSignOut(() => useKept.setState({}, true));
useKept.subscribe((now, before) => {
  for (const [chatId, { draft }] of Object.entries(now)) {
    const earlier = before[chatId]?.draft;
    if (draft === earlier) continue;
    keepDraft(chatId, drafts.storedForm(draft), earlier && drafts.storedForm(earlier));
  }
});

followEnds((chatId, text) => {
  const draft = useKept.getState()[chatId]?.draft;
  if (!draft) return;
  const next = drafts.endedElsewhere(draft, text);
  if (next !== draft) changeDraft(chatId, () => next);
  else keepDraft(chatId, drafts.storedForm(draft), NOTHING); // the other text had taken its place
});

/** The draft that the last run of the app has left in a chat. */
function draftLeft(chatId: string): drafts.Draft {
  const kept = keptDraft(chatId);
  return kept ? drafts.restored(kept) : drafts.emptyDraft();
}

const nothing = drafts.emptyDraft();

export function changeDraft(chatId: string, change: (draft: drafts.Draft) => drafts.Draft): void {
  const { readers = '', draft = draftLeft(chatId) } = useKept.getState()[chatId] ?? {};
  const next = change(draft);
  if (next !== draft) useKept.setState({ [chatId]: { readers, draft: next } });
}

/** A text that was begun elsewhere goes on in this chat's field. */
export const continueText = (chatId: string, text: string): void =>
  changeDraft(chatId, (now) => drafts.joinText(now, text, 'after'));

interface Asked extends drafts.Target {
  onClear: () => void;
}

/** What is being written in a chat. The screen says which message to answer or change, and hears when that is over. */
export function useDraft(chatId: string, { reply, editing, onClear }: Asked) {
  const draft = useKept((kept) => kept[chatId]?.draft ?? nothing);
  const change = (next: (now: drafts.Draft) => drafts.Draft) => changeDraft(chatId, next);

  const readers = useStore(({ chats }) => {
    const { role, private_to } = chats[chatId] ?? {};
    return `${role}:${private_to ?? 'staff'}`;
  });
  useLayoutEffect(() => {
    const kept = useKept.getState()[chatId];
    if (kept?.readers === readers) return;
    const now = kept ? drafts.withoutSecrets(kept.draft) : draftLeft(chatId);
    useKept.setState({ [chatId]: { readers, draft: now } });
  }, [chatId, readers]);

  const before = useRef<drafts.Target>({ reply: null, editing: null });
  const aim = useEffectEvent(() => {
    const from = before.current;
    before.current = { reply, editing };
    change((now) => drafts.aim(now, from, before.current));
  });
  const editId = editing?.id;
  const replyId = reply?.id;
  useLayoutEffect(() => aim(), [chatId, editId, replyId]);
  useEffect(() => {
    // Asked anew: since this was drawn, the draft may have followed the screen.
    const { newMessage, edit } = useKept.getState()[chatId]?.draft ?? nothing;
    if (edit?.message.id !== editId && editId !== undefined) onClear();
    else if (newMessage.reply?.id !== replyId && replyId !== undefined) onClear();
  }, [chatId, draft, editId, replyId, onClear]);

  useEffect(() => {
    const renew = (message: MessageRecord) =>
      changeDraft(chatId, (now) => drafts.renewMessage(now, message));
    const renewAll = () => useStore.getState().msgs[chatId]?.forEach(renew);
    renewAll(); // they may have changed while nobody looked
    const stopFollowing = subscribeMessageUpdates(chatId, renew, renewAll);
    const stopWaiting = useStore.subscribe((now, before) => {
      if (before.openingWindow && !now.openingWindow) renewAll();
    });
    return () => {
      stopFollowing();
      stopWaiting();
    };
  }, [chatId]);

  return { draft, change };
}

/** Edits that the app was closed with, and that can't be saved any more as they are. */
export function useReturnedEdits(chatId: string, hasField: boolean): void {
  useEffect(() => {
    if (!hasField) return undefined;
    return takeBackEdits(chatId, (edit) =>
      changeDraft(chatId, (now) => drafts.withReturned(now, edit)),
    );
  }, [chatId, hasField]);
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
      const before = useKept.getState()[chatId]?.draft;
      changeDraft(chatId, (now) => drafts.takeBack(now, message, reply));
      return useKept.getState()[chatId]?.draft !== before;
    });
  }, [chatId, hasField]);
}

/** In a private chat: what its writer had still to send when the team approved the request for it. */
export function useUnsentTexts(chatId: string, hasField: boolean): void {
  const isWaiting = useOwnPrivateRequestsStore(({ unsent }) => chatId in unsent);
  useEffect(() => {
    if (!isWaiting || !hasField) return;
    const text = takeUnsent(chatId).join('\n');
    changeDraft(chatId, (now) => drafts.joinText(now, text, 'before'));
  }, [chatId, hasField, isWaiting]);
}
