import { ask } from '@/lib/ask';
import type { ReviewedMessage, ReviewedPage } from '@/lib/records';
import { usePages } from '../../kit';

/** How many newer messages to load with the wanted one. */
const AFTER_TARGET = 30;
/** An answer with this many messages means that there are more. */
const FULL_PAGE = 60;

export interface Review {
  chat: ReviewedPage['chat'];
  /** Newest first. Includes messages that aren't shown: the next page begins after the last one. */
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

/** Loads a community's messages around `seq`, or the newest ones. A null `id` loads nothing. */
export const useReview = (id: string | null, seq?: number) =>
  usePages(
    id === null ? null : `${id} ${seq ?? ''}`,
    (shown?: Review) =>
      loadBefore(id!, shown ? shown.next! : seq === undefined ? undefined : seq + AFTER_TARGET),
    joinPages,
    { stays: true, untilDenied: true },
  );
