import type { PrivateRequestRecord } from '../records';
import { type PrivateRequestQueueRecord, useOwnRequestsState } from './session';

/**
 * What still waited for a request when the team approved it never gets there. The member finds it in the field of the
 * private chat that the request has become.
 */
export function keepUnsent(
  request: PrivateRequestRecord,
  entries: readonly PrivateRequestQueueRecord[],
): void {
  const chatId = request.status === 'accepted' && request.support_chat_id;
  const texts = entries
    .filter((entry) => !request.messages.some(({ id }) => id === entry.id))
    .map(({ text }) => text);
  if (!chatId || texts.length === 0) return;
  const { unsent } = useOwnRequestsState.getState();
  useOwnRequestsState.setState({
    unsent: { ...unsent, [chatId]: [...(unsent[chatId] ?? []), ...texts] },
  });
}

/** Gives the texts to whoever has a place for them. */
export function takeUnsent(chatId: string): readonly string[] {
  const { [chatId]: texts = [], ...unsent } = useOwnRequestsState.getState().unsent;
  if (texts.length > 0) useOwnRequestsState.setState({ unsent });
  return texts;
}
