import type { RefObject } from 'react';
import type { TextInput } from 'react-native';
import { getToken } from '@/lib/api';
import { errText } from '@/lib/error-texts';
import type { MessageRecord } from '@/lib/records';
import { giveUpScheduling } from '@/lib/schedule-attempts';
import { editMessage, sendText } from '@/lib/store';
import { toast } from '@/lib/toast';
import { hasRealKeyboard } from '@/platform/keyboard';
import { encode, withFailed } from './draft';
import { textRefusal, type WritingRights } from './rules';
import type { ComposerState } from './use-composer';
import { changeDraft } from './use-draft';

interface Circumstances {
  /** Gets the focus after sending; null while the emoji panel is open, as focus would close it. */
  field: RefObject<TextInput | null> | null;
  /** The chat has an assistant that takes questions. */
  hasAssistant: boolean;
  /** The text in the field is already being sent with something else. */
  isBusy: boolean;
}

/** Sends the text in the field, or saves the edit. */
export function useSubmit(
  composer: ComposerState,
  rights: WritingRights,
  { field, hasAssistant, isBusy }: Circumstances,
) {
  const { chatId, writing, editing, submittedRef } = composer;

  const saveEdit = (message: MessageRecord) => {
    const { text, ents } = encode(writing);
    const session = getToken();
    const saved = editMessage(chatId, message, text, ents); // stored before it leaves the draft
    composer.endTarget();
    saved.catch((error: unknown) => {
      if (getToken() !== session) return;
      toast(errText(error), 'err');
      changeDraft(chatId, (draft) => withFailed(draft, { message, writing }));
    });
  };

  return () => {
    const { text, ents } = encode(writing);
    if (submittedRef.current || isBusy || !text) return;
    if (!editing) {
      const refusal = textRefusal(text, rights);
      if (refusal !== null) toast(refusal, 'err');
      if (refusal !== null || !composer.slowGuard()) return;
    }
    submittedRef.current = true;
    // A press by keyboard leaves the focus on the button.
    if (hasRealKeyboard()) field?.current?.focus();
    if (editing) {
      saveEdit(editing);
      return;
    }
    const { askOn, options } = composer;
    sendText(chatId, text, { ...options, ents, askBot: hasAssistant && askOn });
    composer.sent(options);
    giveUpScheduling(chatId, text);
  };
}
