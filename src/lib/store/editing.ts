import { claim, release } from '@/platform/sqlite-tabs';
import { dateNow } from '@/platform/time';
import { isRefusal } from '../api-error';
import { inTime, send } from '../ask';
import { carryOut, inTurn } from '../carry-out';
import { errText } from '../error-texts';
import { isPrivateMessage } from '../private-messages';
import type { MessageAnswer, MessageRecord, TextEntityRecord } from '../records';
import { toast } from '../toast';
import { isFault } from '../until-heard';
import { forgetDeniedChat } from './chats/chats';
import { receiveCopy } from './message-actions';
import { historyPurged, synced } from './notices';
import {
  followEdits,
  forgetEdit,
  isPending,
  noteEdit,
  type PendingEdit,
  pendingEdits,
  returnEdit,
  uncover,
} from './pending-edits';
import { sessionSet } from './session/session-memory';
import { state } from './state';
import { fetchMessage } from './window/history-page';
import { sameHistory } from './window/same-history';
import { heldMessage } from './window/timeline-merge';
import { mergeMessages } from './window/window-merge';

/** The words' writer waits for it. */
const LONGEST_LOOK_MS = 3_000;

const shownWith = (chatId: string, seq: number | null) =>
  heldMessage(state().msgs[chatId] ?? [], seq ?? 0);

const showConfirmed = () =>
  uncover((chatId, seq, change) => {
    const shown = shownWith(chatId, seq);
    if (shown) mergeMessages(chatId, [change(shown)]);
  });
followEdits(showConfirmed);

/** Edits that this run of the app sees to. */
const underWay = sessionSet<string>();

const callOf = ({ chatId, message, text, ents }: PendingEdit) =>
  [
    'PATCH /chats/:id/messages/:seq',
    { id: chatId, seq: message.seq ?? '', body: { text, ...(ents && { ents }) } },
  ] as const;

/** When nothing but unreadable answers comes, the message itself may tell that it has the new words. */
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

/** Sends the words after earlier ones for the same message, and shows what the server makes of them. */
async function bring(edit: PendingEdit, work: () => Promise<MessageAnswer>): Promise<void> {
  const { id, chatId, message } = edit;
  underWay.add(id);
  try {
    const answer = inTurn(`text of ${chatId}:${message.seq}`, work);
    await receiveCopy(
      chatId,
      answer.then((given) => {
        forgetEdit(edit);
        return given;
      }),
    );
    showConfirmed();
  } finally {
    underWay.delete(id);
    release(id);
  }
}

/**
 * Shows the new text at once, and what the server last confirmed again when the last of several edits fails. If the app
 * is closed before there is an answer, the next start sees to it.
 */
export async function editMessage(
  chatId: string,
  message: MessageRecord,
  text: string,
  ents?: TextEntityRecord[],
): Promise<void> {
  const isCurrent = sameHistory(chatId);
  const before = shownWith(chatId, message.seq) ?? message;
  const words = { text, ...(ents?.length && { ents }), edited_at: dateNow() };
  const edit = noteEdit(chatId, before, words);
  void claim(edit.id);
  mergeMessages(chatId, [before]);
  try {
    await bring(edit, () => save(edit));
  } catch (error) {
    forgetEdit(edit);
    if (isCurrent()) {
      showConfirmed();
      forgetDeniedChat(chatId, error);
    }
    throw error;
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

/** A chat's field takes the edits that can't go out by themselves, now and later. */
export function takeBackEdits(chatId: string, takeEdit: TakeEdit): () => void {
  fields.set(chatId, takeEdit);
  offer(chatId);
  return () => {
    if (fields.get(chatId) === takeEdit) fields.delete(chatId);
  };
}

function giveBack(edit: PendingEdit, message = edit.message): void {
  returnEdit({ ...edit, message });
  showConfirmed();
  offer(edit.chatId);
}

/**
 * Goes on with an edit that an earlier run has begun. What was written elsewhere since is never overwritten, and for a
 * message that is gone the words are all that is left: then its writer decides.
 */
async function resume(edit: PendingEdit): Promise<void> {
  const { id, chatId, message, text, known } = edit;
  if (underWay.has(id) || !(await claim(id))) return;
  underWay.add(id);
  try {
    const chat = state().chats[chatId];
    const isCleared = !isPrivateMessage(message) && (message.seq ?? 0) <= (chat?.cleared_seq || 0);
    if (!chat?.role || isCleared) return forgetEdit(edit);
    const now = await fetchMessage(chatId, message.seq ?? 0);
    if (!isPending(edit)) return;
    if (!now || now.kind === 'deleted') {
      giveBack(edit, { ...message, kind: 'deleted', text: '' });
    } else if (now.text === text) await bring(edit, () => Promise.resolve({ message: now }));
    else if (known.includes(now.text)) await bring(edit, () => send(...callOf(edit)));
    else giveBack(edit, now);
  } catch (error) {
    if (!isRefusal(error) || !isPending(edit)) return; // the next sync goes on
    toast(errText(error), 'err');
    giveBack(edit);
    forgetDeniedChat(chatId, error);
  } finally {
    underWay.delete(id);
    release(id);
  }
}

/** Whether an edit waits for the next sync. */
export const hasWaitingEdits = (): boolean =>
  pendingEdits().some(({ id, isReturned }) => !isReturned && !underWay.has(id));

synced.hear(() => {
  for (const edit of pendingEdits()) if (!edit.isReturned) void resume(edit);
});

historyPurged.hear((chatId, isKept) => {
  for (const edit of pendingEdits()) {
    if (edit.chatId === chatId && !isKept?.(edit.message)) forgetEdit(edit);
  }
});
