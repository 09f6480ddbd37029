import { timelineOrder } from '../../private-messages';
import type { HistoryPageRecord, MessageRecord } from '../../records';
import { sameJson } from '../../same-json';
import { endWaiting, waitAhead } from '../delivery/sent-ahead';
import { forChat, publish, state } from '../state';
import { isFullPage } from './history-page';
import { provenEnds } from './history-revision';
import { mayBeMine, mergeTimeline, newerCopies } from './timeline-merge';
import { trimChatWindow } from './window-rules';

/** The end that a page extends; "reconcile" extends neither. */
export type MergeMode = 'older' | 'newer' | 'reconcile';

/**
 * Merges a page into the held window, which is trimmed at the other end if it exceeds its limit.
 * `extra`: changed messages that came with the page.
 */
export function mergeHistoryPage(
  chatId: string,
  page: HistoryPageRecord,
  mode: MergeMode,
  extra: readonly MessageRecord[] = [],
): void {
  const before = state();
  const chat = before.chats[chatId];
  if (!chat?.role) return;
  const isOlder = mode === 'older';
  const held = before.msgs[chatId];
  const copies = newerCopies(held ?? [], [...extra, ...page.messages], isOlder);
  const merged = mergeTimeline(held ?? [], copies, chat, before.me?.id, isOlder);
  // Messages added beyond an unproven end are dropped; their page brings them again.
  const end = mode === 'newer' && provenEnds.has(chatId) ? page.messages.at(-1) : undefined;
  const whole = end
    ? merged.flatMap((message) => {
        if (message.seq === null || timelineOrder(message, end) <= 0) return message;
        return mayBeMine(message, before.me?.id) ? waitAhead(chatId, message) : [];
      })
    : merged;
  let { messages: msgs, trimmed } = trimChatWindow(whole, isOlder);

  let hasOlder = before.hasOlder[chatId];
  let hasNewer = before.hasNewer[chatId];
  if (isOlder) {
    hasOlder = page.has_older ?? isFullPage(page);
    if (trimmed) hasNewer = true;
  } else {
    if (mode === 'newer') hasNewer = page.has_newer ?? isFullPage(page);
    if (trimmed) hasOlder = true;
    if (!hasNewer) msgs = endWaiting(chat, msgs, !!hasOlder, before.me?.id);
  }
  const change = {
    ...(msgs !== held && { msgs }),
    ...(hasOlder !== before.hasOlder[chatId] && { hasOlder }),
    ...(hasNewer !== before.hasNewer[chatId] && { hasNewer }),
    ...(page.pins && !sameJson(page.pins, before.pins[chatId]) && { pins: page.pins }),
  };
  if (Object.keys(change).length > 0) publish(forChat(chatId, change, before));
}
