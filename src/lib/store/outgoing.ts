/** The way of the user's messages to the server. */
export { localMessage } from './local-message';
export { deliver, postQueuedMessage } from './delivery';
export { settleOutgoing } from './settle';
export { adoptLeft, discardPending, flushOutbox, retry } from './outbox-run';
export { purgeQueue } from './purge-queue';
export { releaseOutgoing, removeCacheFiles, videoThumb } from './outgoing-files';
