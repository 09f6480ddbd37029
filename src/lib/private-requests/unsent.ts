import type { PrivateRequestRecord } from '../records';
import {
  changeEntries,
  currentSession,
  type EntryChange,
  type Field,
  type PrivateRequestQueueRecord,
  report,
  useOwnRequestsState,
} from './session';

/** The field for messages that a decided request lacks; undefined if the member withdrew it. */
function fieldAfter(request: PrivateRequestRecord): Field | undefined {
  const { status, support_chat_id, parent_chat_id } = request;
  if (status === 'accepted' && support_chat_id) return { place: 'unsent', chatId: support_chat_id };
  return status === 'rejected' ? { place: 'returned', chatId: parent_chat_id } : undefined;
}

/** Drops messages that reached their decided request, and keeps the others for the member. */
export function keepUnsent(
  request: PrivateRequestRecord,
  entries: readonly PrivateRequestQueueRecord[],
): Required<EntryChange> {
  const keptFor = fieldAfter(request);
  const isLate = ({ id }: PrivateRequestQueueRecord) =>
    !!keptFor && !request.messages.some((message) => message.id === id);
  const rewritten = entries.filter(isLate).map((entry) => ({ ...entry, keptFor }));
  rewritten.forEach(offer);
  return { rewritten, dropped: entries.filter((entry) => !isLate(entry)).map(({ id }) => id) };
}

/** Returns a message to the field that it is kept for. */
export function offer(entry: PrivateRequestQueueRecord): void {
  if (entry.keptFor) keep(entry.keptFor, [entry]);
}

/** Returns texts that the server refused to the field where they were written. */
export const giveBack = (groupId: string, entries: readonly PrivateRequestQueueRecord[]): void =>
  keep({ place: 'returned', chatId: groupId }, entries);

function keep({ place, chatId }: Field, entries: readonly PrivateRequestQueueRecord[]): void {
  const kept = useOwnRequestsState.getState()[place];
  const ofChat = kept[chatId] ?? [];
  const news = entries.filter(({ id }) => !ofChat.some((held) => held.id === id));
  if (news.length === 0) return;
  useOwnRequestsState.setState({ [place]: { ...kept, [chatId]: [...ofChat, ...news] } });
}

function take({ place, chatId }: Field): string[] {
  const session = currentSession();
  const { [chatId]: entries = [], ...others } = useOwnRequestsState.getState()[place];
  if (!session || entries.length === 0) return [];
  useOwnRequestsState.setState({ [place]: others });
  const dropped = entries.map(({ id }) => id);
  changeEntries(session, () => ({ dropped })).catch((error: unknown) => report(session, error));
  return entries.map(({ text }) => text);
}

/** Takes the texts that are kept for a private chat. */
export const takeUnsent = (chatId: string) => take({ place: 'unsent', chatId });

/** Takes the texts that are kept for the next request to a group. */
export const takeReturned = (chatId: string) => take({ place: 'returned', chatId });
