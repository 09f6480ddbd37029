import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { kvGet, kvSet } from '@/lib/db';
import { useOwnPrivateRequestsStore } from '@/lib/private-requests';
import { type PendingRequest, timeOf } from './pending-items';

const KEPT_KEY = 'pendingRequests';

/** Texts of requests are never stored in the settings. */
const withoutTexts = (request: PendingRequest): PendingRequest => ({
  id: request.id,
  parent_chat_id: request.parent_chat_id,
  created_at: timeOf(request),
  messages: [],
});

/**
 * The member's undecided requests. Until the server has answered, uses those of the last start, so
 * that their rows show at once.
 */
export function usePendingRequests(): readonly PendingRequest[] {
  const isLoaded = useOwnPrivateRequestsStore(({ loaded }) => loaded);
  const pending = useOwnPrivateRequestsStore(
    useShallow(({ requests }) => requests.filter(({ status }) => status === 'pending')),
  );
  const [kept] = useState(() => kvGet<PendingRequest[]>(KEPT_KEY) ?? []);
  useEffect(() => {
    if (isLoaded) kvSet(KEPT_KEY, pending.map(withoutTexts));
  }, [isLoaded, pending]);
  return isLoaded || pending.length > 0 ? pending : kept;
}
