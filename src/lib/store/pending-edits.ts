/**
 * Edits that the server hasn't confirmed. The life of one:
 * 1. `editMessage` notes it here, and so on disk, before it is sent.
 * 2. Each copy of the message that is merged into a window gets the new words (`withPendingEdit`).
 *    It keeps the server's words in `confirmed`: those go to disk, and are shown again if the edit
 *    fails.
 * 3. The server's answer ends the edit. So does a failure while the app runs.
 * 4. If the app is closed before that, the next start resumes the edit. If it can't be saved any
 *    more, it is returned: it stays here until the chat's field takes its words.
 */
import { flushWrites, keptMap } from '../db';
import { randomDigits } from '../outgoing-copies';
import type { MessageRecord, MessageWords } from '../records';

export interface PendingEdit extends MessageWords {
  id: string;
  chatId: string;
  /** The server's copy before the edit. */
  message: MessageRecord;
  /** The text before, and those of earlier edits. Any other one was written elsewhere. */
  known: readonly string[];
  isReturned?: true;
}

/** The newest edit of each message. */
const edits = keptMap<PendingEdit>('edits');

export const pendingEdits = (): readonly PendingEdit[] => edits.all().map(([, edit]) => edit);

const keyOf = (chatId: string, seq: number | null) => `${chatId}:${seq}`;

/** False once the message has a newer edit. */
export const isPending = ({ id, chatId, message }: PendingEdit): boolean =>
  edits.get(keyOf(chatId, message.seq))?.id === id;

const put = (edit: PendingEdit) => edits.put(keyOf(edit.chatId, edit.message.seq), edit);

/** Written to disk together with the caller's other changes, such as the emptied field. */
export function noteEdit(chatId: string, message: MessageRecord, words: MessageWords): PendingEdit {
  const before = withoutPendingEdit(message);
  const earlier = edits.get(keyOf(chatId, message.seq));
  const known = earlier && !earlier.isReturned ? [...earlier.known, earlier.text] : [before.text];
  const edit = { ...words, id: randomDigits(8), chatId, message: before, known };
  put(edit);
  void Promise.resolve()
    .then(flushWrites)
    .catch(() => undefined);
  return edit;
}

export const returnEdit = (edit: PendingEdit): void => put({ ...edit, isReturned: true });

/** Leaves a newer edit of the same message alone. */
export function forgetEdit(edit: PendingEdit): void {
  if (isPending(edit)) edits.forget(keyOf(edit.chatId, edit.message.seq));
}

const wordsOf = ({ text, ents, edited_at }: MessageWords): MessageWords => ({
  text,
  ...(ents && { ents }),
  edited_at,
});

const withWords = (
  { ents: _ents, saving: _saving, confirmed: _confirmed, ...rest }: MessageRecord,
  words: MessageWords,
): MessageRecord => ({ ...rest, ...wordsOf(words) });

/** The message as the server has it. */
export const withoutPendingEdit = (shown: MessageRecord): MessageRecord =>
  shown.confirmed ? withWords(shown, shown.confirmed) : shown;

/** The message as it is shown: with the words of its pending edit, or else the server's. */
export function withPendingEdit(chatId: string, copy: MessageRecord): MessageRecord {
  const confirmed = withoutPendingEdit(copy);
  const edit = edits.get(keyOf(chatId, copy.seq));
  if (!edit || edit.isReturned || copy.seq === null || copy.kind === 'deleted') return confirmed;
  return { ...withWords(confirmed, edit), saving: true, confirmed: wordsOf(confirmed) };
}

/** Calls the listener with each edit that another tab has begun, returned or ended. */
export const followEdits = (listener: (edit: PendingEdit) => void): void =>
  edits.follow((_key, edit, ended) => {
    const changed = edit ?? ended;
    if (changed) listener(changed);
  });
