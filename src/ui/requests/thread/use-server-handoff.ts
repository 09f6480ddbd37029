import { useEffect, useState } from 'react';
import type { ChatRecord, SupportRecord } from '@/lib/records';
import { sync, useStore } from '@/lib/store';

/** Whether the store has the chat of an accepted request, with the user in this role. */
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
  /** The store has the chat, which replaces the thread. */
  accepted: boolean;
  /** The latest attempt didn't bring the chat. */
  loadFailed: boolean;
  retry: () => void;
}

/** Loads the private chat of an accepted request. `supportId` is null if there is none. */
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
