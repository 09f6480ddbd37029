import { isPrivateMessage } from '../../private-messages';
import { canReactToMessage } from '../../reaction-rules';
import type { ChatRecord, MessageRecord } from '../../records';
import { waitAhead } from '../delivery/sent-ahead';
import type { LiveBatch } from '../live/live-batch';
import { pendingReactionOn, withReaction } from '../reacting';
import { publicEdge } from './history-revision';
import { heldMessage } from './timeline-merge';
import { mergeIntoTimeline } from './window-merge';
import { lastPublicSeq, trimChatWindow } from './window-rules';

export type AcceptedMessage = MessageRecord & { seq: number };

/** A message of the chat socket: a new one, or a new copy of an old one. */
export interface Arrival {
  message: AcceptedMessage;
  isNew: boolean;
}

/** The `seq` up to which the public history has no gaps; the next message joins the window here. */
export function wholeUpTo(chat: ChatRecord, window: readonly MessageRecord[]): number {
  const newest = lastPublicSeq(window) || chat.cleared_seq || 0;
  return Math.max(newest, Math.min(publicEdge.get(chat.id) ?? 0, chat.last_seq));
}

/** Which arrivals belong into a window that ends at `edge`, and whether messages are missing. */
export function joinWindow(
  arrivals: readonly Arrival[],
  window: readonly MessageRecord[],
  edge: number,
  hasNewer: boolean,
): { joining: AcceptedMessage[]; gap: boolean } {
  const joined = new Set<number>();
  const joining: AcceptedMessage[] = [];
  let gap = false;
  for (const { message, isNew } of arrivals) {
    const { seq } = message;
    if (!joined.has(seq) && !heldMessage(window, seq)) {
      if (!isNew || hasNewer || gap) continue;
      if (!isPrivateMessage(message)) {
        if (seq <= edge) continue;
        gap = seq > edge + 1;
        if (gap) continue;
        edge = seq;
      }
      joined.add(seq);
    }
    joining.push(message);
  }
  return { joining, gap };
}

/** Adds the user's own reaction, which may not have reached the server yet. */
function withMyReaction(chat: ChatRecord, message: AcceptedMessage, myId: string): MessageRecord {
  const pending = pendingReactionOn(chat.id, message.seq);
  return pending && canReactToMessage(chat, message, false, myId)
    ? withReaction(message, myId, pending.emoji)
    : message;
}

/** Own messages that belong beyond the window: they arrived, even if the answer was lost. */
function sentElsewhere(
  chatId: string,
  window: readonly MessageRecord[],
  arrivals: readonly Arrival[],
  joining: readonly MessageRecord[],
): MessageRecord[] {
  return window
    .filter(({ seq, status }) => seq === null && !!status)
    .flatMap(({ id, created_at }) => {
      const arrival = arrivals.find(({ message }) => message.id === id);
      if (!arrival || joining.includes(arrival.message)) return [];
      return waitAhead(chatId, arrival.message, created_at);
    });
}

/** Merges arrivals into the chat's window. Returns whether messages before them are missing. */
export function addArrivals(
  batch: LiveBatch,
  chat: ChatRecord,
  arrivals: readonly Arrival[],
): boolean {
  const { msgs, hasNewer, hasOlder, me } = batch.before;
  const window = msgs[chat.id];
  if (!window) return false;
  const { joining, gap } = joinWindow(
    arrivals,
    window,
    wholeUpTo(chat, window),
    hasNewer[chat.id] ?? false,
  );
  const myId = me?.id ?? '';
  const incoming = [
    ...joining.map((message) => withMyReaction(chat, message, myId)),
    ...sentElsewhere(chat.id, window, arrivals, joining),
  ];
  const merged = mergeIntoTimeline(window, incoming, chat, myId);
  const { messages, trimmed } = trimChatWindow(merged, false);
  if (messages !== window) batch.set('msgs', chat.id, messages);
  if (trimmed && !hasOlder[chat.id]) batch.set('hasOlder', chat.id, true);
  if (gap) batch.set('hasNewer', chat.id, true);
  return gap;
}
