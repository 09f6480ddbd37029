import { useEffect, useState } from 'react';
import type { ChatRecord, SupportRecord } from '@/lib/records';
import { sync, useStore } from '@/lib/store';

/** Whether the app holds the chat that an accepted request became, for the side that asks. */
function isHeld(
  chats: Readonly<Record<string, ChatRecord>>,
  groupId: string,
  supportId: string | null,
  role: SupportRecord['role'],
): boolean {
  const chat = supportId === null ? undefined : chats[supportId];
  return (
    !!chats[groupId]?.role &&
    !!chat?.role &&
    chat.kind === 'support' &&
    chat.support?.parent.id === groupId &&
    chat.support.role === role
  );
}

export interface ServerHandoff {
  /** The chat is there: it takes the thread's place. */
  accepted: boolean;
  /** The latest attempt has ended without it. */
  loadFailed: boolean;
  retry: () => void;
}

/** Waits for the private chat that a request has become, and fetches it. `supportId` is null while there is none. */
export function useServerHandoff(
  groupId: string,
  supportId: string | null,
  role: SupportRecord['role'],
): ServerHandoff {
  const accepted = useStore(({ chats }) => isHeld(chats, groupId, supportId, role));
  const [attempt, setAttempt] = useState(0);
  const [failure, setFailure] = useState<{ supportId: string; attempt: number }>();

  useEffect(() => {
    if (supportId === null || accepted) return undefined;
    let isCurrent = true;
    void sync(true).then(() => {
      if (!isCurrent || isHeld(useStore.getState().chats, groupId, supportId, role)) return;
      setFailure({ supportId, attempt });
    });
    return () => {
      isCurrent = false;
    };
  }, [accepted, attempt, groupId, role, supportId]);

  return {
    accepted,
    loadFailed: failure?.supportId === supportId && failure.attempt === attempt,
    retry: () => setAttempt(attempt + 1),
  };
}
