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
  /** Who reads private texts here. Depends on the user's role and the chat's setting. */
  readers: string;
}

/** Drafts by chat, to continue when the user returns. */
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
  // The other tab's text had overwritten this draft in storage.
  else keepDraft(chatId, drafts.storedForm(draft), NOTHING);
});

/** The draft that the last run of the app stored for a chat. */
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

/** Adds a text that was begun elsewhere to this chat's field. */
export const continueText = (chatId: string, text: string): void =>
  changeDraft(chatId, (now) => drafts.joinText(now, text, 'after'));

interface Asked extends drafts.Target {
  onClear: () => void;
}

/** The draft of a chat. The screen sets the message to answer or edit; `onClear` clears it. */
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
    // Read again, because the draft may have changed since this render.
    const { newMessage, edit } = useKept.getState()[chatId]?.draft ?? nothing;
    if (edit?.message.id !== editId && editId !== undefined) onClear();
    else if (newMessage.reply?.id !== replyId && replyId !== undefined) onClear();
  }, [chatId, draft, editId, replyId, onClear]);

  useEffect(() => {
    const renew = (message: MessageRecord) =>
      changeDraft(chatId, (now) => drafts.renewMessage(now, message));
    const renewAll = () => useStore.getState().msgs[chatId]?.forEach(renew);
    renewAll(); // messages may have changed before the subscription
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

/** Returns edits to the field that were unsaved when the app closed and can't be saved now. */
export function useReturnedEdits(chatId: string, hasField: boolean): void {
  useEffect(() => {
    if (!hasField) return undefined;
    return takeBackEdits(chatId, (edit) =>
      changeDraft(chatId, (now) => drafts.withReturned(now, edit)),
    );
  }, [chatId, hasField]);
}

/** Returns texts that the server refused for good, if there is a field and it is free. */
export function useRefusedTexts(chatId: string, hasField: boolean): void {
  useEffect(() => {
    if (!hasField) return undefined;
    return takeBackRefused(chatId, (message) => {
      const { reply_to } = message;
      const held = useStore.getState().msgs[chatId] ?? [];
      const reply = held.find(({ seq }) => seq !== null && seq === reply_to) ?? null;
      if (reply_to !== null && !reply) return false; // the message that it answers is gone
      const before = useKept.getState()[chatId]?.draft;
      changeDraft(chatId, (now) => drafts.takeBack(now, message, reply));
      return useKept.getState()[chatId]?.draft !== before;
    });
  }, [chatId, hasField]);
}

/** In a new support chat: returns the texts still unsent when the team approved its request. */
export function useUnsentTexts(chatId: string, hasField: boolean): void {
  const isWaiting = useOwnPrivateRequestsStore(({ unsent }) => chatId in unsent);
  useEffect(() => {
    if (!isWaiting || !hasField) return;
    const text = takeUnsent(chatId).join('\n');
    changeDraft(chatId, (now) => drafts.joinText(now, text, 'before'));
  }, [chatId, hasField, isWaiting]);
}
