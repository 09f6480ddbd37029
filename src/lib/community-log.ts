import { ask } from './ask';
import type { AuditAnswer } from './records';

/** The server takes it as it wrote it: what is encoded already isn't encoded twice. */
function unencoded(place: string): string {
  try {
    return decodeURIComponent(place);
  } catch {
    return place;
  }
}

/** A page of a community's log, newest first; `next` of the one before it leads on. */
export const logPage = (chatId: string, next?: string | null): Promise<AuditAnswer> =>
  ask('GET /chats/:id/audit', {
    id: chatId,
    query: { before: next ? unencoded(next) : undefined },
  });
