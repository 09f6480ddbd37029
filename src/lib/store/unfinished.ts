import { outboxWaiting } from '../db';
import { flushOutbox } from './outgoing';
import { outdatedWindows } from './paging';
import { flushPendingReads, hasPendingReads } from './read-receipts';
import { refreshMe } from './session';
import { state } from './state';
import { hasSyncFailed } from './sync';
import { fetchNewer, retryChatWindow } from './window';

/** The open chat could not be loaded, or not brought up to date. */
function missesOpenChat(): boolean {
  const { openChatId, windowError } = state();
  return openChatId !== null && (!!windowError[openChatId] || outdatedWindows.has(openChatId));
}

/** Whether something failed for a passing reason and is to be done by the next sync. */
export const hasUnfinished = (): boolean =>
  hasSyncFailed() ||
  !state().me ||
  outboxWaiting().length > 0 ||
  hasPendingReads() ||
  missesOpenChat();

export function finishUnfinished(): void {
  const { me, openChatId, windowError } = state();
  void flushOutbox();
  flushPendingReads();
  if (!me) refreshMe().catch(() => undefined);
  if (openChatId === null || !missesOpenChat()) return;
  void (windowError[openChatId] ? retryChatWindow(openChatId) : fetchNewer(openChatId));
}
