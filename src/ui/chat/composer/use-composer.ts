import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import type { EmojiMarks } from '@/lib/emoji';
import { isPrivateMessage } from '@/lib/private-messages';
import { toast } from '@/lib/toast';
import { steadyNow } from '@/platform/time';
import type { ComposerProps } from './Composer';
import {
  afterSending,
  endEdit,
  endReply,
  optionsOf,
  type SendOptions,
  sentPrivately,
  setPrivate,
  write,
  writingOn,
} from './draft';
import { lastSendAt } from './last-send';
import { LONGEST_TEXT, secondsLeft } from './rules';
import { useDraft } from './use-draft';

export type ComposerState = ReturnType<typeof useComposer>;

/** What is being written and to whom, and what follows when something was sent. */
export function useComposer(props: ComposerProps) {
  const { chatId, restricted, slow } = props;
  const { draft, change } = useDraft(chatId, props);
  const [askOn, setAskOn] = useState(false);

  const { newMessage, edit } = draft;
  const writing = writingOn(draft);
  const editing = edit?.message ?? null;
  const reply = editing ? null : newMessage.reply;
  const replyPrivate = reply !== null && isPrivateMessage(reply);
  const sendPrivate = !editing && sentPrivately(newMessage);
  const isPrivate = editing ? isPrivateMessage(editing) : sendPrivate;
  const targetKey = editing ? `edit ${editing.id}` : reply && `reply ${reply.id}`;

  /** The text has been handed over; a second press may come before the field has been emptied. */
  const submittedRef = useRef(false);
  useEffect(() => {
    submittedRef.current = false;
  }, [writing.text, targetKey]);

  /** Whether something may be sent now. When slow mode is against it, the user has been told. */
  const slowGuard = (): boolean => {
    const left = secondsLeft(slow, lastSendAt.get(chatId), steadyNow());
    if (left > 0) toast(t('chat.slowModeIsOnTryAgainInId', { left }), 'err');
    return left === 0;
  };

  /** What has gone its way leaves the composer. */
  const letGo = (gone: SendOptions) => {
    setAskOn(false);
    change((now) => afterSending(now, gone));
  };

  /** After every new message. */
  const sent = (gone: SendOptions) => {
    lastSendAt.set(chatId, steadyNow());
    letGo(gone);
  };

  const setPrivateOn = (next: boolean) => {
    change((now) => setPrivate(now, next));
    setAskOn(false);
  };

  return {
    chatId,
    writing,
    draftText: writing.text,
    setDraftText: (text: string) =>
      change((now) => write(now, { text, marks: writingOn(now).marks })),
    /** An emoji goes to the end of the text: a phone's field doesn't tell where its caret was. */
    appendEmoji: (tokenIn: (marks: EmojiMarks) => string) =>
      change((now) => {
        const { text, marks } = writingOn(now);
        const next = text + tokenIn(marks);
        return next.length > LONGEST_TEXT ? now : write(now, { text: next, marks });
      }),
    reply,
    editing,
    targetKey,
    /** Ends the answer or the edit; the new text that waited behind an edit comes back. */
    endTarget: () => change(editing ? endEdit : endReply),
    submittedRef,
    replyPrivate,
    sendPrivate,
    /** Only the team reads what is in the field. */
    isPrivate,
    setPrivateOn,
    /** Nothing that everybody sees may come of it: no polls, GIFs, questions, or texts for later. */
    privateContext: restricted || isPrivate,
    askOn,
    setAskOn,
    options: optionsOf(draft),
    slowGuard,
    letGo,
    sent,
  };
}
