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

/** The composer's state: what is being written, to whom, and what happens after sending. */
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

  /** The text has been sent. Blocks a second press until the field is empty. */
  const submittedRef = useRef(false);
  useEffect(() => {
    submittedRef.current = false;
  }, [writing.text, targetKey]);

  /** Whether slow mode lets the user send now. If not, a notice says so. */
  const slowGuard = (): boolean => {
    const left = secondsLeft(slow, lastSendAt.get(chatId), steadyNow());
    if (left > 0) toast(t('chat.slowModeIsOnTryAgainInId', { left }), 'err');
    return left === 0;
  };

  /** Removes what was sent from the composer. */
  const clearSent = (gone: SendOptions) => {
    setAskOn(false);
    change((now) => afterSending(now, gone));
  };

  /** Call it after every new message. */
  const sent = (gone: SendOptions) => {
    lastSendAt.set(chatId, steadyNow());
    clearSent(gone);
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
    /** Adds an emoji at the end of the text: a phone's field doesn't tell where the caret was. */
    appendEmoji: (tokenIn: (marks: EmojiMarks) => string) =>
      change((now) => {
        const { text, marks } = writingOn(now);
        const next = text + tokenIn(marks);
        return next.length > LONGEST_TEXT ? now : write(now, { text: next, marks });
      }),
    reply,
    editing,
    targetKey,
    /** Ends the reply or edit. The new text that waited behind an edit returns. */
    endTarget: () => change(editing ? endEdit : endReply),
    submittedRef,
    replyPrivate,
    sendPrivate,
    /** Only the team reads what is in the field. */
    isPrivate,
    setPrivateOn,
    /** Only the team reads here: no polls, GIFs, questions to the assistant or scheduled texts. */
    privateContext: restricted || isPrivate,
    askOn,
    setAskOn,
    options: optionsOf(draft),
    slowGuard,
    clearSent,
    sent,
  };
}
