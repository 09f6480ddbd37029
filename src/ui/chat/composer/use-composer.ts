import { useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import type { MessageRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import type { ComposerProps } from './Composer';
import { lastSendAt } from './last-send';
import { isPrivateTarget, secondsLeft } from './rules';
import { encode, useWriting } from './use-writing';

/**
 * What goes along with a file, as the store's sendings take it. It is settled when the file is picked, however long
 * its preparation takes.
 */
export interface Envelope {
  /** The text in the field, with plain emoji in place of custom ones. */
  text: string;
  replyTo: MessageRecord | null;
  isPrivate: boolean;
}

export type ComposerState = ReturnType<typeof useComposer>;

/** What is being written and to whom, and what follows when something was sent. */
export function useComposer(props: ComposerProps) {
  const { chatId, restricted, slow, onClear } = props;
  const [privateOn, setPrivateOn] = useState(false);
  const [askOn, setAskOn] = useState(false);
  const { target, writing, ...page } = useWriting(chatId, props, privateOn);

  const editing = target?.kind === 'edit' ? target.message : null;
  const reply = target?.kind === 'reply' ? target.message : null;
  const sendPrivate = privateOn || isPrivateTarget(target);
  /** The text has been handed over; a second press may come before the field has been emptied. */
  const submittedRef = useRef(false);
  const targetKey = target && `${target.kind} ${target.message.id}`;
  useEffect(() => {
    submittedRef.current = false;
  }, [writing.text, targetKey]);

  const envelope: Envelope = {
    text: encode(writing).text,
    replyTo: reply,
    isPrivate: sendPrivate,
  };

  /** Whether something may be sent now. When slow mode is against it, the user has been told. */
  const slowGuard = (): boolean => {
    const left = secondsLeft(slow, lastSendAt.get(chatId), Date.now());
    if (left > 0) toast(t('chat.slowModeIsOnTryAgainInId', { left }), 'err');
    return left === 0;
  };

  /**
   * After every new message: the next one is an ordinary one again. The text that went along leaves the field;
   * without an envelope it stays.
   */
  const sent = (gone?: Envelope) => {
    lastSendAt.set(chatId, Date.now());
    setPrivateOn(false);
    setAskOn(false);
    if (gone) page.clear(gone.text);
    else page.startAnew();
    onClear();
  };

  const endTarget = () => {
    page.forgetFailed();
    onClear();
  };

  /** What was written in private goes with the privacy. */
  const endPrivacy = () => {
    page.clear();
    setPrivateOn(false);
  };

  return {
    chatId,
    writing,
    draftText: writing.text,
    setDraftText: page.setText,
    clearText: page.clear,
    target,
    reply,
    editing,
    endTarget,
    /** The user wants to be rid of what is being answered or edited. */
    closeTarget: () => {
      if (editing || isPrivateTarget(target)) page.clear();
      endTarget();
    },
    bringBackEdit: page.bringBack,
    submittedRef,
    privateOn,
    sendPrivate,
    /** Nothing that everybody sees may come of it: no polls, GIFs, questions, or texts for later. */
    privateContext: restricted || sendPrivate,
    endPrivacy,
    togglePrivacy: () => {
      if (privateOn) endPrivacy();
      else setPrivateOn(true);
      setAskOn(false);
    },
    askOn,
    setAskOn,
    envelope,
    slowGuard,
    sent,
  };
}
