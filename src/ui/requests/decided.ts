import { sessionMap } from '@/lib/store/session/session-memory';
import type { ReviewList } from './look-up-review';

/**
 * Decisions made on this device: the list that each request is in since, or null. A reviewer who
 * returns to the inbox shouldn't see a decided request there, even if the server is slow.
 */
const decided = sessionMap<string, ReviewList | null>();

export const noteDecision = (requestId: string, list: ReviewList | null): void =>
  void decided.set(requestId, list);

export const mayStandIn = (list: ReviewList, requestId: string): boolean =>
  !decided.has(requestId) || decided.get(requestId) === list;
