/*
 * Lets store readers keep one chat record through read-progress updates, so the unread counts in
 * that record may be out of date.
 */
import type { ChatRecord } from '@/lib/records';
import type { StoreState } from '@/lib/store';

const READ_PROGRESS = new Set(['unread', 'last_read_seq', 'unread_mentions']);

function differsOnlyInProgress(before: ChatRecord, now: ChatRecord): boolean {
  // Values are compared by identity: a nested object rebuilt with equal contents counts as a
  // change.
  const [a, b] = [before, now] as unknown as Record<string, unknown>[];
  return Object.keys({ ...a, ...b }).every(
    (field) => READ_PROGRESS.has(field) || (field in a! === field in b! && a![field] === b![field]),
  );
}

/** Selects a chat's record. Returns the same object while only the read progress changes. */
export function selectChatWithoutReadProgress(chatId: string) {
  // Belongs to one selector; a newly made selector starts without it.
  let given: ChatRecord | undefined;
  return ({ chats }: StoreState): ChatRecord | undefined => {
    const now = chats[chatId];
    if (!given || !now || !differsOnlyInProgress(given, now)) given = now;
    return given;
  };
}
