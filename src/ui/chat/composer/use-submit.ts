import type { RefObject } from 'react';
import { Platform, type TextInput } from 'react-native';
import { errText } from '@/lib/error-texts';
import { editMessage, sendText } from '@/lib/store';
import { toast } from '@/lib/toast';
import { textRefusal, type WritingRights } from './rules';
import type { ComposerState } from './use-composer';
import { encode } from './use-writing';

interface Circumstances {
  field: RefObject<TextInput | null>;
  /** The chat has an assistant that takes questions. */
  hasAssistant: boolean;
  /** Something is on its way with this very text. */
  isBusy: boolean;
}

/** Sends the text in the field, or saves the edit. */
export function useSubmit(
  composer: ComposerState,
  rights: WritingRights,
  { field, hasAssistant, isBusy }: Circumstances,
) {
  const { chatId, writing, editing, submittedRef } = composer;

  const saveEdit = (message: NonNullable<typeof editing>) => {
    const { text, ents } = encode(writing);
    composer.clearText();
    composer.endTarget();
    editMessage(chatId, message, text, ents).catch((error) => {
      toast(errText(error), 'err');
      composer.bringBackEdit({ message, writing });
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
    if (Platform.OS === 'web') field.current?.focus(); // the button has taken it
    if (editing) {
      saveEdit(editing);
      return;
    }
    const { askOn, envelope } = composer;
    sendText(chatId, text, { ...envelope, ents, askBot: hasAssistant && askOn });
    composer.sent(envelope);
  };
}
