import { isRefusal } from '../../api-error';
import { isOutboxTidy, outboxWaiting } from '../../db';
import { flushPendingReads, hasPendingReads } from '../chats/read-receipts';
import { hasSyncFailed } from '../chats/sync';
import { hasWaitingEdits } from '../editing';
import { synced } from '../events';
import { refreshMe } from '../session/account';
import { state } from '../state';
import { outdatedWindows, refreshWindow } from '../window/paging';
import { retryChatWindow } from '../window/window';
import { deleteDiscarded } from './discard';
import { discards } from './kept-discards';
import { flushOutbox } from './outbox-run';

/** Whether the open chat could not be loaded or updated. After a refusal, only the user retries. */
function missesOpenChat(): boolean {
  const { openChatId, windowError } = state();
  if (openChatId === null) return false;
  const error = windowError[openChatId];
  return error ? !isRefusal(error) : outdatedWindows.has(openChatId);
}

/** Whether something failed temporarily and should be retried by the next sync. */
export const hasUnfinished = (): boolean =>
  hasSyncFailed() ||
  !state().me ||
  outboxWaiting().length > 0 ||
  !isOutboxTidy() ||
  discards.all().length > 0 ||
  hasPendingReads() ||
  hasWaitingEdits() ||
  missesOpenChat();

synced.on(() => {
  const { me, openChatId, windowError } = state();
  void flushOutbox();
  void deleteDiscarded();
  flushPendingReads();
  if (!me) refreshMe().catch(() => undefined);
  if (openChatId === null || !missesOpenChat()) return;
  void (windowError[openChatId] ? retryChatWindow(openChatId) : refreshWindow(openChatId));
});
