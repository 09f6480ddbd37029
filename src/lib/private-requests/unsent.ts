import type { PrivateRequestRecord } from '../records';
import { type PrivateRequestQueueRecord, useOwnRequestsState } from './session';

/**
 * What still waited for a request when the team decided never gets there. The member finds it in the field of the
 * private chat that the request has become, or where they write the next one.
 */
export function keepUnsent(
  request: PrivateRequestRecord,
  entries: readonly PrivateRequestQueueRecord[],
): void {
  const { status, support_chat_id, parent_chat_id } = request;
  const late = entries.filter((entry) => !request.messages.some(({ id }) => id === entry.id));
  if (status === 'accepted' && support_chat_id) keep('unsent', support_chat_id, late);
  if (status === 'rejected') keep('returned', parent_chat_id, late);
}

/** Gives texts that the server wouldn't take back to the field in which they were written. */
export const giveBack = (groupId: string, entries: readonly PrivateRequestQueueRecord[]): void =>
  keep('returned', groupId, entries);

/** Private chats and groups are kept apart: in the group itself everybody would read along. */
type Place = 'unsent' | 'returned';

function keep(place: Place, chatId: string, entries: readonly PrivateRequestQueueRecord[]): void {
  if (entries.length === 0) return;
  const kept = useOwnRequestsState.getState()[place];
  const texts = [...(kept[chatId] ?? []), ...entries.map(({ text }) => text)];
  useOwnRequestsState.setState({ [place]: { ...kept, [chatId]: texts } });
}

function take(place: Place, chatId: string): readonly string[] {
  const { [chatId]: texts = [], ...others } = useOwnRequestsState.getState()[place];
  if (texts.length > 0) useOwnRequestsState.setState({ [place]: others });
  return texts;
}

/** Gives a private chat's texts to whoever has a place for them. */
export const takeUnsent = (chatId: string) => take('unsent', chatId);

/** Gives what came back to a group's member to the field for its next request. */
export const takeReturned = (groupId: string) => take('returned', groupId);
