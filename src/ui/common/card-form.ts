import { isChatOpen } from '@/lib/navigation';
import type { MessageRecord, PollInput, SignalInput } from '@/lib/records';
import { jumpOnReturn, postCard } from '@/lib/store';
import { goBack, keptForms, useChange } from '../kit';

interface CardRules<Form, Input> {
  /** As the server's address names them. */
  kind: 'polls' | 'signals';
  empty: Form;
  inputOf: (form: Form) => Input;
  /** Whether a message is what this input made. */
  isPosted: (input: Input, message: MessageRecord) => boolean;
}

/** For a screen where a message of its own kind is written: its form, kept for each chat, and the way back with it. */
export function cardForm<Form extends object, Input extends PollInput | SignalInput>({
  kind,
  empty,
  inputOf,
  isPosted,
}: CardRules<Form, Input>) {
  const { useForm, forget } = keptForms(empty);

  return function useCardForm(chatId: string) {
    const [form, change] = useForm(chatId);
    const [isPosting, run] = useChange();
    const post = () => {
      const input = inputOf(form);
      const work = async () => {
        const posted = await postCard(chatId, kind, input, (message) => isPosted(input, message));
        forget(chatId);
        return posted;
      };
      const done = (posted: MessageRecord | null) => {
        // Whoever was reading further up sees what they have posted.
        if (posted?.seq && isChatOpen(chatId)) jumpOnReturn(chatId, posted.seq);
        goBack();
      };
      void run(work, { done });
    };
    return { form, change, isPosting, post };
  };
}
