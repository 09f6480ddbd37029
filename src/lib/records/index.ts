/**
 * The server's records, as they travel and as they are kept. The local server is written against the same
 * types, so that the two can't drift apart. Times are epoch milliseconds, durations seconds, sizes bytes.
 */
export type * from './account';
export type * from './chat';
export type * from './history';
export type * from './message';
export type * from './poll';
export type * from './private-request';
export type * from './signal';
export type * from './socket';
