import { useState } from 'react';
import { ApiError } from '@/lib/api-error';
import { isChatOpen } from '@/lib/navigation';
import { findPosted, isOwn } from '@/lib/posted';
import type { MessageKind } from '@/lib/records';
import { jumpOnReturn, useStore } from '@/lib/store';
import { untilAnswered } from '@/lib/until-answered';
import { keptForms, useBackOnce, useChange } from '../kit';

interface CardRules<Form, Input> {
  kind: MessageKind;
  empty: Form;
  inputOf: (form: Form) => Input;
  send: (chatId: string, input: Input) => Promise<unknown>;
}

/** After this long, the user is reading something else. */
const LONGEST_WAIT_MS = 10_000;

const lastSeq = (chatId: string) => useStore.getState().chats[chatId]?.last_seq ?? 0;

/** The number of the message just posted. It arrives like any message; no answer contains it. */
const arrival = (chatId: string, kind: MessageKind, after: number) =>
  untilAnswered(
    async () => {
      const own = await findPosted(chatId, after, (one) => one.kind === kind && isOwn(one));
      if (!own?.seq) throw new ApiError(0, 'offline');
      return own.seq;
    },
    { patience: LONGEST_WAIT_MS },
  ).catch(() => undefined);

/** For a screen that posts a special kind of message: keeps a form per chat, posts, goes back. */
export function cardForm<Form extends object, Input>({
  kind,
  empty,
  inputOf,
  send,
}: CardRules<Form, Input>) {
  const { useForm, forget } = keptForms(empty);

  return function useCardForm(chatId: string) {
    const [form, change] = useForm(chatId);
    const [isPosting, run] = useChange();
    const [isOver, setIsOver] = useState(false);
    useBackOnce(isOver);
    const post = () => {
      const before = lastSeq(chatId);
      const work = async () => {
        await send(chatId, inputOf(form));
        forget(chatId);
      };
      const done = () => {
        // Shows the new message to users who had scrolled up.
        if (isChatOpen(chatId)) jumpOnReturn(chatId, arrival(chatId, kind, before));
        setIsOver(true);
      };
      void run(work, { done, inDoubt: () => setIsOver(true) });
    };
    return { form, change, isPosting, post };
  };
}
