import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { kvGet, kvSet } from '@/lib/db';
import { useOwnPrivateRequestsStore } from '@/lib/private-requests';
import { type PendingRequest, timeOf } from './pending-items';

const KEPT_KEY = 'pendingRequests';

/** Their texts never stay on the device. */
const withoutTexts = (request: PendingRequest): PendingRequest => ({
  id: request.id,
  parent_chat_id: request.parent_chat_id,
  created_at: timeOf(request),
  messages: [],
});

/**
 * The member's requests that nobody has decided. Until the server has told them, those of the last start stand in for
 * them: their rows are there from the first picture on.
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
