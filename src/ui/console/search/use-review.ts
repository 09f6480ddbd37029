import { ask } from '@/lib/ask';
import type { ReviewedMessage, ReviewedPage } from '@/lib/records';
import { usePages } from '../../kit';

/** Messages that stand above the one that it is about. */
const AFTER_TARGET = 30;
/** So many in one answer mean that there are more. */
const FULL_PAGE = 60;

export interface Review {
  chat: ReviewedPage['chat'];
  /** Newest first, also those that show nothing: the next page begins behind the last of them. */
  messages: readonly ReviewedMessage[];
  next: number | null;
}

async function loadBefore(id: string, before: number | undefined): Promise<Review> {
  const answer = await ask('GET /admin/chats/:id/messages', { id, query: { before } });
  const messages = [...answer.messages].sort((a, b) => b.seq - a.seq);
  const isFull = messages.length >= FULL_PAGE;
  return { chat: answer.chat, messages, next: isFull ? messages.at(-1)!.seq : null };
}

function joinPages(shown: Review, more: Review): Review {
  const known = new Set(shown.messages.map(({ seq }) => seq));
  const older = more.messages.filter(({ seq }) => !known.has(seq));
  return { ...more, messages: [...shown.messages, ...older] };
}

/** A community's messages around one of them, or the newest; null loads nothing. */
export const useReview = (id: string | null, seq?: number) =>
  usePages(
    id === null ? null : `${id} ${seq ?? ''}`,
    (shown?: Review) =>
      loadBefore(id!, shown ? shown.next! : seq === undefined ? undefined : seq + AFTER_TARGET),
    joinPages,
    { stays: true, untilDenied: true },
  );
