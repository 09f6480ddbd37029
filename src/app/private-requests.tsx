/*
 * Shows the inbox of private requests, whose code is loaded through a dynamic import.
 */
import { lazyScreen } from '@/ui/common/lazy-screen';

/**
 * `groupId` is optional here, so the route can render the inbox without one.
 */
const Body = lazyScreen<{ groupId?: string }>(
  async () => (await import('@/ui/requests/inbox/PrivateRequestsInbox')).PrivateRequestsInbox,
  'privateRequests.title',
);

export default function PrivateRequestsScreen() {
  return <Body />;
}
