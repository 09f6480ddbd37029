/*
 * Reads stored messages of up to 8 often opened chats into `warmWindows`, ahead of their next
 * opening. Openings schedule a run as their last step. It ranks chats by the counts that openings
 * record, drops entries outside the ranking and reads the rest one by one.
 */
import { getToken } from '../../api';
import { kvGet } from '../../db';
import { isPrivateMessage } from '../../private-messages';
import { afterPaint } from '../session/after-paint';
import { state } from '../state';
import { changeCursor } from './change-feed';
import { captureChatEntry } from './chat-entry';
import { hasStoredHistory, storedRows } from './history-cache';
import { revision, warmWindows } from './history-revision';
import { cachedVisit } from './window';

/** Setting: chat id -> how often it was opened on this device. */
export const OPEN_COUNTS = 'chatOpenCounts';

const DELAY_MS = 350;
const CHATS = 8;

/** The session that a run is scheduled for. */
let scheduledFor: string | null = null;

/** Loads the stored messages of the most opened chats ahead, when idle. */
export function warmChats(): void {
  const token = getToken();
  if (token === null || scheduledFor === token) return;
  scheduledFor = token;
  afterPaint(() => {
    // After a change of session, `scheduledFor` may hold the newer token; the older callback then
    // stops without clearing it.
    if (scheduledFor !== token) return;
    scheduledFor = null;
    if (getToken() === token) void readAhead(token);
  }, DELAY_MS);
}

function likeliestChats(): string[] {
  const counts = kvGet<Record<string, number>>(OPEN_COUNTS) ?? {};
  const { chatOrder, chats } = state();
  // `filter` returns a new array, so sorting leaves `chatOrder` in the state untouched; equal
  // counts keep its order.
  return chatOrder
    .filter((id) => chats[id] && hasStoredHistory(chats[id]))
    .sort((a, b) => (counts[b] ?? 0) - (counts[a] ?? 0))
    .slice(0, CHATS);
}

async function readAhead(token: string): Promise<void> {
  const likeliest = likeliestChats();
  for (const id of warmWindows.keys()) if (!likeliest.includes(id)) warmWindows.delete(id);
  for (const id of likeliest) {
    if (getToken() !== token) return;
    const chat = state().chats[id];
    if (!chat?.role) continue;
    const entry = captureChatEntry(chat);
    if (cachedVisit(state(), chat, entry)) continue;
    const { seq } = entry;
    const epoch = revision(id);
    // Taken before the rows, so a change that lands during the read counts as not yet reflected.
    const cursor = changeCursor(id);
    const rows = await storedRows(id, seq, 12, 17);
    // History may be invalidated or the entry position may move during the read; such rows are
    // dropped.
    const isValid =
      getToken() === token &&
      revision(id) === epoch &&
      captureChatEntry(state().chats[id]).seq === seq;
    if (!isValid || rows.length === 0) continue;
    const messages = rows.filter((row) => !isPrivateMessage(row));
    warmWindows.set(id, { seq, lastSeq: chat.last_seq || 0, cursor, messages });
  }
}
