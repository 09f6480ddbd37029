import { flushWrites, keptMap } from '../../db';
import { state } from '../state';
import { HISTORY_PAGE_SIZE } from '../window/history-page';

/** A message that the user threw away when the server may have had it already. */
interface Discard {
  chatId: string;
  /** The message has its place somewhere behind this one. */
  after: number;
}

/** By message. They outlive the app: what was thrown away is deleted at the server as soon as that can be asked. */
export const discards = keptMap<Discard>('discards');

/** In one step with whatever is written to the disk next. `seq`: its place, where that is known. */
export function noteDiscard(chatId: string, id: string, seq: number | null = null): void {
  const last = state().chats[chatId]?.last_seq ?? 0;
  const after = Math.max(0, seq === null ? last - HISTORY_PAGE_SIZE : seq - 1);
  discards.put(id, { chatId, after });
  flushWrites().catch(() => undefined);
}
