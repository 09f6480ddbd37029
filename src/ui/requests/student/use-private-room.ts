import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { isSupportClosed, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useServerHandoff } from '../thread/use-server-handoff';
import { takeDraftAlong } from './drafts';
import { handoffTarget, type Shown } from './student-thread';

/**
 * The private chat that replaces the member's thread: `target` once it is known, `entered` once the
 * store has it. Never `closedRoom`.
 */
export function usePrivateRoom(
  request: PrivateRequestRecord | undefined,
  shown: Shown,
  closedRoom: string | undefined,
) {
  const own = useOwnPrivateRequestsStore();
  // Until the server has answered, uses the chats in the chat list.
  const held = useStore(
    useShallow((state) => Object.values(state.chats).filter((chat) => chat.role && chat.support)),
  );
  const chats = own.loaded ? own.chats : held;
  const isOpen = useStore(({ chats: all }) => {
    const support = all[request?.support_chat_id ?? '']?.support;
    return !!support && !isSupportClosed(support);
  });
  const [seenPending, setSeenPending] = useState<string>();
  if (request?.status === 'pending' && request.id !== seenPending) setSeenPending(request.id);

  // Once in a chat, the user stays there, even if it closes.
  const [room, setRoom] = useState<string | null>(null);
  const wasSeenPending = !!request && request.id === seenPending;
  const target =
    room ?? handoffTarget(request, shown, { chats, closedRoom, isOpen, wasSeenPending });
  const handoff = useServerHandoff(shown.chatId, target, 'student');
  const entered = handoff.accepted ? target : null;
  if (entered !== room) setRoom(entered);

  useEffect(() => {
    if (entered) takeDraftAlong(shown.chatId, entered);
  }, [entered, shown.chatId]);
  return { target, entered, handoff };
}
