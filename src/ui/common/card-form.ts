import { isChatOpen } from '@/lib/navigation';
import type { MessageAnswer } from '@/lib/records';
import { jumpOnReturn } from '@/lib/store';
import { goBack, keptForms, useChange } from '../kit';

interface CardRules<Form, Input> {
  empty: Form;
  inputOf: (form: Form) => Input;
  send: (chatId: string, input: Input) => Promise<MessageAnswer>;
}

/** For a screen where a message of its own kind is written: its form, kept for each chat, and the way back with it. */
export function cardForm<Form extends object, Input>({
  empty,
  inputOf,
  send,
}: CardRules<Form, Input>) {
  const { useForm, forget } = keptForms(empty);

  return function useCardForm(chatId: string) {
    const [form, change] = useForm(chatId);
    const [isPosting, run] = useChange();
    const post = () => {
      const work = async () => {
        const { message } = await send(chatId, inputOf(form));
        forget(chatId);
        return message;
      };
      const done = ({ seq }: MessageAnswer['message']) => {
        // Whoever was reading further up sees what they have posted.
        if (seq && isChatOpen(chatId)) jumpOnReturn(chatId, seq);
        goBack();
      };
      void run(work, { done });
    };
    return { form, change, isPosting, post };
  };
}
