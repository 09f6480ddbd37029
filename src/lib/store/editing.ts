import { claim, release } from '@/platform/tab-claims';
import { dateNow } from '@/platform/time';
import { isRefusal } from '../api-error';
import { inTime, send } from '../ask';
import { carryOut, inTurn } from '../carry-out';
import { errText } from '../error-texts';
import { isPrivateMessage } from '../private-messages';
import type { MessageAnswer, MessageRecord, TextEntityRecord } from '../records';
import { toast } from '../toast';
import { isFault } from '../until-answered';
import { forgetDeniedChat } from './chats/chats';
import { historyPurged, synced } from './events';
import { receiveCopy } from './message-actions';
import {
  followEdits,
  forgetEdit,
  isPending,
  noteEdit,
  type PendingEdit,
  pendingEdits,
  returnEdit,
} from './pending-edits';
import { sessionSet } from './session/session-memory';
import { state } from './state';
import { fetchMessage } from './window/history-page';
import { sameHistory } from './window/same-history';
import { heldMessage } from './window/timeline-merge';
import { mergeMessages } from './window/window-merge';

/** Short: the user waits for the result. */
const LONGEST_LOOK_MS = 3_000;

const shownCopy = (chatId: string, { seq }: MessageRecord) =>
  heldMessage(state().msgs[chatId] ?? [], seq ?? 0);

/** After an edit has ended: shows the server's words again, unless a newer edit is pending. */
function showConfirmed({ chatId, message }: PendingEdit): void {
  const shown = shownCopy(chatId, message);
  if (shown?.saving) mergeMessages(chatId, [shown]); // merging puts the right words in
}
followEdits(showConfirmed);

/** Ids of the edits that this tab is sending or checking. */
const underWay = sessionSet<string>();

function endWork({ id }: PendingEdit): void {
  underWay.delete(id);
  release(id);
}

const callOf = ({ chatId, message, text, ents }: PendingEdit) =>
  [
    'PATCH /chats/:id/messages/:seq',
    { id: chatId, seq: message.seq ?? '', body: { text, ...(ents && { ents }) } },
  ] as const;

/** If no answer can be read, looks whether the message has the new words. */
async function save(edit: PendingEdit): Promise<MessageAnswer> {
  const { chatId, message, text, known } = edit;
  const isCurrent = sameHistory(chatId);
  try {
    return await carryOut(...callOf(edit));
  } catch (error) {
    if (!isFault(error) || !isCurrent() || known.includes(text)) throw error;
    const look = fetchMessage(chatId, message.seq ?? 0);
    const now = await inTime(look, LONGEST_LOOK_MS).catch(() => undefined);
    if (now?.text !== text) throw error;
    return { message: now };
  }
}

/** Runs `call` after earlier edits of the same message, and shows the server's answer. */
async function finish(edit: PendingEdit, call: () => Promise<MessageAnswer>): Promise<void> {
  const { chatId, message } = edit;
  const answer = inTurn(`text of ${chatId}:${message.seq}`, call);
  await receiveCopy(
    chatId,
    answer.then((given) => {
      forgetEdit(edit); // or the merged answer would still show its words
      return given;
    }),
  );
  showConfirmed(edit);
}

/**
 * Shows the new text at once. If the last of several edits fails, the text that the server last
 * confirmed is shown again. If the app is closed before the answer, the next start resumes it.
 */
export async function editMessage(
  chatId: string,
  message: MessageRecord,
  text: string,
  ents?: TextEntityRecord[],
): Promise<void> {
  const isCurrent = sameHistory(chatId);
  const before = shownCopy(chatId, message) ?? message;
  const words = { text, ...(ents?.length && { ents }), edited_at: dateNow() };
  const edit = noteEdit(chatId, before, words);
  underWay.add(edit.id);
  void claim(edit.id);
  mergeMessages(chatId, [before]); // merging adds the new words
  try {
    await finish(edit, () => save(edit));
  } catch (error) {
    forgetEdit(edit);
    showConfirmed(edit);
    if (isCurrent()) forgetDeniedChat(chatId, error);
    throw error;
  } finally {
    endWork(edit);
  }
}

type TakeEdit = (edit: PendingEdit) => void;
const fields = new Map<string, TakeEdit>();

function offer(chatId: string): void {
  const takeEdit = fields.get(chatId);
  if (!takeEdit) return;
  for (const edit of pendingEdits()) {
    if (edit.chatId !== chatId || !edit.isReturned) continue;
    forgetEdit(edit);
    takeEdit(edit);
  }
}

/** Hands a chat's returned edits to its field, now and later. The result unsubscribes the field. */
export function takeBackEdits(chatId: string, takeEdit: TakeEdit): () => void {
  fields.set(chatId, takeEdit);
  offer(chatId);
  return () => {
    if (fields.get(chatId) === takeEdit) fields.delete(chatId);
  };
}

function giveBack(edit: PendingEdit, message = edit.message): void {
  returnEdit({ ...edit, message });
  showConfirmed(edit);
  offer(edit.chatId);
}

/**
 * Resumes an edit of an earlier run. If the message was deleted or changed elsewhere since, nothing
 * is overwritten: the edit is returned, and the user decides.
 */
async function resume(edit: PendingEdit): Promise<void> {
  const { id, chatId, message, text, known } = edit;
  if (underWay.has(id)) return;
  underWay.add(id); // before the wait for the lock: the next sync may come first
  try {
    if (!(await claim(id))) return;
    const chat = state().chats[chatId];
    const isCleared = !isPrivateMessage(message) && (message.seq ?? 0) <= (chat?.cleared_seq || 0);
    if (!chat?.role || isCleared) return forgetEdit(edit);
    const now = await fetchMessage(chatId, message.seq ?? 0);
    if (!isPending(edit)) return;
    if (!now || now.kind === 'deleted') {
      giveBack(edit, { ...message, kind: 'deleted', text: '' });
    } else if (now.text === text) await finish(edit, () => Promise.resolve({ message: now }));
    else if (known.includes(now.text)) await finish(edit, () => send(...callOf(edit)));
    else giveBack(edit, now);
  } catch (error) {
    if (!isRefusal(error) || !isPending(edit)) return; // the next sync tries again
    toast(errText(error), 'err');
    giveBack(edit);
    forgetDeniedChat(chatId, error);
  } finally {
    endWork(edit);
  }
}

/** Whether the next sync has an edit to resume. */
export const hasWaitingEdits = (): boolean =>
  pendingEdits().some(({ id, isReturned }) => !isReturned && !underWay.has(id));

synced.on(() => {
  for (const edit of pendingEdits()) if (!edit.isReturned) void resume(edit);
});

historyPurged.on((chatId, isKept) => {
  for (const edit of pendingEdits()) {
    if (edit.chatId === chatId && !isKept?.(edit.message)) forgetEdit(edit);
  }
});
