import { flushWrites, keptMap } from '../db';
import { randomDigits } from '../outgoing-copies';
import type { MessageRecord, TextEntityRecord } from '../records';
import { sessionMap } from './session/session-memory';

interface Words {
  text: string;
  ents?: TextEntityRecord[];
  edited_at: number | null;
}

/** New words for a sent message, as long as the server hasn't answered for them. */
export interface PendingEdit extends Words {
  id: string;
  chatId: string;
  /** As it was before. */
  message: MessageRecord;
  /** What it may say by now without anybody else having changed it: that, or earlier words that are on their way too. */
  known: readonly string[];
  /** They can't go out by themselves any more, and wait for the chat's field. */
  isReturned?: true;
}

/** By message, the newest of each. They outlive the app. */
const edits = keptMap<PendingEdit>('edits');

export const pendingEdits = (): readonly PendingEdit[] => edits.all().map(([, edit]) => edit);

const keyOf = (chatId: string, seq: number | null) => `${chatId}:${seq}`;

export const isPending = ({ id, chatId, message }: PendingEdit): boolean =>
  edits.get(keyOf(chatId, message.seq))?.id === id;

const put = (edit: PendingEdit) => edits.put(keyOf(edit.chatId, edit.message.seq), edit);

/** On disk in one step with what else changes now: the words leave the field as they enter here. */
export function noteEdit(chatId: string, message: MessageRecord, words: Words): PendingEdit {
  const before = withoutPendingEdit(chatId, message);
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

/** Nothing happens when there are newer words for the message. */
export function forgetEdit(edit: PendingEdit): void {
  if (isPending(edit)) edits.forget(keyOf(edit.chatId, edit.message.seq));
}

/** What the server has of messages that are shown with other words. */
const covered = sessionMap<string, { chatId: string; seq: number; words: Words }>();

const wordsOf = ({ text, ents, edited_at }: MessageRecord): Words => ({
  text,
  ...(ents && { ents }),
  edited_at,
});

const withWords = (
  { ents: _ents, saving: _saving, ...rest }: MessageRecord,
  words: Words,
): MessageRecord => ({ ...rest, ...words });

/** A copy of a message as its writer sees it: with the words that are on their way. */
export function withPendingEdit(chatId: string, copy: MessageRecord): MessageRecord {
  const { seq } = copy;
  const key = keyOf(chatId, seq);
  const edit = edits.get(key);
  if (!edit || edit.isReturned || seq === null || copy.kind === 'deleted') return copy;
  if (!copy.saving) covered.set(key, { chatId, seq, words: wordsOf(copy) });
  const { text, ents, edited_at } = edit;
  return { ...withWords(copy, { text, ...(ents && { ents }), edited_at }), saving: true };
}

/** The same copy as the server has it. */
export function withoutPendingEdit(chatId: string, copy: MessageRecord): MessageRecord {
  const below = copy.saving && covered.get(keyOf(chatId, copy.seq));
  return below ? withWords(copy, below.words) : copy;
}

type Show = (chatId: string, seq: number, change: (shown: MessageRecord) => MessageRecord) => void;

/** Has the messages shown as the server has them whose new words aren't on their way any more. */
export function uncover(show: Show): void {
  for (const [key, { chatId, seq, words }] of covered) {
    const edit = edits.get(key);
    if (edit && !edit.isReturned) continue;
    covered.delete(key);
    show(chatId, seq, (shown) => (shown.saving ? withWords(shown, words) : shown));
  }
}

/** Tells of edits that another tab has begun or ended. */
export const followEdits = (listener: () => void): void => edits.follow(listener);
