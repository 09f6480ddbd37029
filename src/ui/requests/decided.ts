import { sessionMap } from '@/lib/store/session/session-memory';
import type { ReviewList } from './look-up-review';

/**
 * What was decided on this device, by request: the list in which it stands since then, or null. A reviewer who comes
 * back to the inbox shouldn't find there what was just decided, however long the server takes to tell.
 */
const decided = sessionMap<string, ReviewList | null>();

export const noteDecision = (requestId: string, list: ReviewList | null): void =>
  void decided.set(requestId, list);

export const mayStandIn = (list: ReviewList, requestId: string): boolean =>
  !decided.has(requestId) || decided.get(requestId) === list;
