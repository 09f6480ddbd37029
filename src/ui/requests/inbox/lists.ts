import { t, type TextKey } from '@/i18n';
import { canReviewPrivateRequests } from '@/lib/private-requests';
import type { ChatRecord } from '@/lib/records';
import type { ReviewList } from '../look-up-review';
import { watchRequests } from '../watch-requests';

/** The team's lists, in display order. */
export const tabs: readonly ReviewList[] = ['pending', 'held'];

const LABELS: Record<ReviewList, TextKey> = {
  pending: 'privateRequests.newTab',
  held: 'privateRequests.heldTab',
};

export const tabLabel = (tab: ReviewList): string => t(LABELS[tab]);

/** Whether the user reviews the requests of any group. */
export const hasReviewerGroup = (chats: Readonly<Record<string, ChatRecord>>): boolean =>
  Object.values(chats).some(canReviewPrivateRequests);

export const INBOX_REFRESH_INTERVAL = 45_000;

/** Calls `refresh` when the lists may have changed. Returns a function that ends it. */
export const watchInbox = (groupId: string | undefined, refresh: () => void): (() => void) =>
  watchRequests({ groupId, everyMs: INBOX_REFRESH_INTERVAL }, refresh);
