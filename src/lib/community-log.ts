import { ask } from './ask';
import type { AuditAnswer } from './records';

/** The server's cursor is URL-encoded already, and `ask` would encode it again. */
function unencoded(place: string): string {
  try {
    return decodeURIComponent(place);
  } catch {
    return place;
  }
}

/** A page of a community's log, newest first. `next` comes from the page before. */
export const logPage = (chatId: string, next?: string | null): Promise<AuditAnswer> =>
  ask('GET /chats/:id/audit', {
    id: chatId,
    query: { before: next ? unencoded(next) : undefined },
  });
