import { flushWrites, keptMap } from '../../db';
import { state } from '../state';
import { HISTORY_PAGE_SIZE } from '../window/history-page';

/** A discarded message that may have reached the server. */
interface Discard {
  chatId: string;
  /** The message's `seq` is higher than this. */
  after: number;
}

/** By message id. Stored, so that the message is deleted at the server even after a restart. */
export const discards = keptMap<Discard>('discards');

/** Written to disk together with the caller's other changes. `seq`: the message's own, if known. */
export function noteDiscard(chatId: string, id: string, seq: number | null = null): void {
  const last = state().chats[chatId]?.last_seq ?? 0;
  const after = Math.max(0, seq === null ? last - HISTORY_PAGE_SIZE : seq - 1);
  discards.put(id, { chatId, after });
  flushWrites().catch(() => undefined);
}
