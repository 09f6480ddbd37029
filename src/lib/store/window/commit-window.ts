import { outboxAll } from '../../db';
import { timelineOrder } from '../../private-messages';
import type { MessageRecord } from '../../records';
import { sameJson } from '../../same-json';
import { endWaiting, sentAhead, waitAhead } from '../delivery/sent-ahead';
import { forChat, publish, state, type StoreState } from '../state';
import { liveBuffer } from './history-revision';
import { mayBeMine } from './timeline-merge';
import { mergeIntoTimeline } from './window-merge';
import type { HistoryWindow } from './window-rules';

export interface CommitOptions {
  /** The window opens the chat, or restores the place it was opened at. */
  visit?: boolean;
  pins?: number[] | null;
  /** The list stays where it is. */
  preservePosition?: boolean;
  /** The window reached the newest message when it was read, and no longer does. */
  raced?: boolean;
}

/** The user's messages in the chat that the server hasn't accepted, in the order written. */
export function unsentMessages(chatId: string, held: readonly MessageRecord[]): MessageRecord[] {
  const unsent = new Map<string, MessageRecord>();
  for (const entry of outboxAll(chatId)) unsent.set(entry.id, { ...entry, status: 'failed' });
  for (const message of held) if (message.seq == null) unsent.set(message.id, message);
  return [...unsent.values()];
}

/** The state with a window in place, as a change to publish. */
export function withWindow(
  before: StoreState,
  chatId: string,
  window: HistoryWindow,
  anchor: number | null,
  { visit, pins, preservePosition, raced }: CommitOptions = {},
): Partial<StoreState> {
  const chat = before.chats[chatId];
  if (!chat?.role) return {};
  const held = before.msgs[chatId] ?? [];
  const seqs = new Set(window.messages.map((message) => message.seq));
  const isInWindow = ({ seq }: MessageRecord) => seq != null && seqs.has(seq);
  const merge = (into: MessageRecord[], copies: readonly MessageRecord[]) =>
    mergeIntoTimeline(into, copies, chat, before.me?.id);

  // Held copies may be newer than those just loaded, and have fields that only this device knows.
  const isKept = held.every((message) => message.seq == null || isInWindow(message));
  let msgs = merge(isKept ? held : held.filter(isInWindow), window.messages.filter(isInWindow));
  msgs = merge(msgs, [...(liveBuffer.get(chatId)?.values() ?? [])].filter(isInWindow));
  liveBuffer.delete(chatId);
  const isElsewhere = window.hasNewer && anchor !== null && !preservePosition;
  const last = window.messages.at(-1);
  const overtook = held.filter(
    (message) =>
      raced &&
      !isElsewhere &&
      message.seq != null &&
      mayBeMine(message, before.me?.id) &&
      !isInWindow(message) &&
      (!last || timelineOrder(message, last) > 0),
  );
  // Not from the loaded window: its unsent messages may have been sent or discarded since.
  const unsent = unsentMessages(chatId, held).filter(
    ({ id }) => !isElsewhere || !sentAhead(chatId, id),
  );
  msgs = merge(msgs, [...overtook.map((message) => waitAhead(chatId, message)), ...unsent]);
  if (!window.hasNewer) msgs = endWaiting(chat, msgs, window.hasOlder, before.me?.id);

  const entry = before.entry[chatId];
  const findsUnread =
    visit &&
    entry?.anchor === 'unread' &&
    entry.unreadAnchor === undefined &&
    anchor !== null &&
    anchor >= entry.seq!;
  return {
    ...forChat(
      chatId,
      {
        msgs,
        hasOlder: window.hasOlder,
        hasNewer: window.hasNewer,
        ...(!preservePosition && {
          windowRevision: (before.windowRevision[chatId] ?? 0) + 1,
          windowAnchor: anchor,
        }),
        ...(findsUnread && { entry: { ...entry, unreadAnchor: anchor } }),
        ...(before.windowError[chatId] && { windowError: undefined }),
        ...(pins && !sameJson(pins, before.pins[chatId]) && { pins }),
      },
      before,
    ),
    ...(before.openChatId === chatId && { openingWindow: false }),
  };
}

/** Replaces the held window. Does nothing without membership. */
export function commitWindow(
  chatId: string,
  window: HistoryWindow,
  anchor: number | null,
  options?: CommitOptions,
): void {
  const change = withWindow(state(), chatId, window, anchor, options);
  if (Object.keys(change).length > 0) publish(change);
}
