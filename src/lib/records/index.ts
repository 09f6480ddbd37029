/**
 * The server's records, as sent and as stored. The local server uses the same types, so that the
 * two can't drift apart. Times are epoch milliseconds, durations seconds, sizes bytes.
 */
export type * from './academy';
export type * from './access';
export type * from './account';
export type * from './ad';
export type * from './admin-platform';
export type * from './admin-review';
export type * from './admin-verification';
export type * from './calls';
export type * from './card';
export type * from './chat';
export type * from './company';
export type * from './contract';
export type * from './course';
export type * from './course-management';
export type * from './device-link';
export type * from './earnings';
export type * from './emoji';
export type * from './explore';
export type * from './filter';
export type * from './history';
export type * from './ids';
export type * from './insights';
export type * from './joining';
export type * from './log';
export type * from './media';
export type * from './member';
export type * from './message';
export type * from './money';
export type * from './paid';
export type * from './poll';
export type * from './pricing';
export type * from './private-request';
export type * from './report';
export type * from './security';
export type * from './sign-in';
export type * from './signal';
export type * from './socket';
export type * from './storage';
export type * from './user';
export type * from './verification';
export type * from './voice';
export type * from './wallet';
