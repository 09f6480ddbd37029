import { ask } from './ask';
import type { MessageRecord } from './records';
import { completeMessages } from './records/complete';

/** The server accepts at most this many senders per request. */
export const MOST_SENDERS = 20;
const PAGE = 100;

/** Whether the user has a profile to open; anonymous ones have none. */
export const canOpenUserProfile = (user: { id: string; anon?: boolean }): boolean =>
  !user.anon && /^[A-Za-z0-9_]{3,40}$/.test(user.id) && !user.id.startsWith('anon_');

/**
 * Messages of some members in a chat, oldest first. Pass the returned `before` to get the page
 * before; undefined means there is none.
 */
export async function fetchSenderHistory(
  chatId: string,
  senderIds: readonly string[],
  before?: number,
): Promise<{ messages: MessageRecord[]; before?: number }> {
  const ids = [...new Set(senderIds)]
    .filter((id) => canOpenUserProfile({ id }))
    .slice(0, MOST_SENDERS);
  if (ids.length === 0) return { messages: [] };
  const query = { sender: ids.join(','), limit: PAGE, before };
  const page = await ask('GET /chats/:id/messages', { id: chatId, query });
  const first = page.messages[0]?.seq;
  const hasOlder = page.messages.length === PAGE && first != null && first !== before;
  return {
    messages: completeMessages(page.messages).filter(
      ({ sender, kind }) =>
        canOpenUserProfile(sender) &&
        ids.includes(sender.id) &&
        kind !== 'deleted' &&
        kind !== 'system',
    ),
    before: hasOlder ? first : undefined,
  };
}
