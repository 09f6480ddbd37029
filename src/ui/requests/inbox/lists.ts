import { t, type TextKey } from '@/i18n';
import { canReviewPrivateRequests } from '@/lib/private-requests';
import type { ChatRecord } from '@/lib/records';
import type { ReviewList } from '../look-up-review';
import { watchRequests } from '../watch-requests';

/** The lists that a team decides from, as they stand side by side. */
export const tabs: readonly ReviewList[] = ['pending', 'held'];

const LABELS: Record<ReviewList, TextKey> = {
  pending: 'privateRequests.newTab',
  held: 'privateRequests.heldTab',
};

export const tabLabel = (tab: ReviewList): string => t(LABELS[tab]);

/** Whether the user decides about the requests of any group. */
export const hasReviewerGroup = (chats: Readonly<Record<string, ChatRecord>>): boolean =>
  Object.values(chats).some(canReviewPrivateRequests);

export const INBOX_REFRESH_INTERVAL = 45_000;

/** Calls `refresh` whenever the lists may have changed: of one group, or of all. It gives what ends that. */
export const watchInbox = (groupId: string | undefined, refresh: () => void): (() => void) =>
  watchRequests({ groupId, everyMs: INBOX_REFRESH_INTERVAL }, refresh);
