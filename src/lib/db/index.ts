/** The device's database: settings, cached chats and messages, and what waits to be sent. */
export { flushWrites, prepareStorage, readRows, type Statement, writeNow } from './database';
export {
  followSetting,
  INTERFACE_FONT_KEY,
  isTextKept,
  kvGet,
  kvKeep,
  kvSet,
  MEDIA_CACHE_LIMIT_KEY,
} from './settings';
export { keptMap } from './kept-map';
export { loadChats, readChatsAhead, saveChat, saveChatChanges, type StoredChats } from './chats';
export {
  clearMessages,
  deletionOfHistory,
  loadAfter,
  loadAround,
  loadBefore,
  loadMessages,
  purgePrivateHistory,
  saveMessages,
  storedForm,
  updateExisting,
} from './messages';
export {
  adoptUnsent,
  hasUnsentElsewhere,
  isOutboxTidy,
  outboxAccepted,
  outboxAdd,
  outboxAll,
  outboxGet,
  outboxRemove,
  outboxTidy,
  outboxWaiting,
} from './outbox';
export {
  addPrivateRequestQueue,
  hasPrivateRequestQueue,
  loadPrivateRequestQueue,
  type QueuedRequest,
  updatePrivateRequestQueue,
} from './request-queue';
export { clearAll, holdsAccount } from './clear';
