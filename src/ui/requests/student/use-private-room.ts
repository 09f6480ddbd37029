import { useEffect, useState } from 'react';
import { useShallow } from 'zustand/react/shallow';
import { isSupportClosed, useOwnPrivateRequestsStore } from '@/lib/private-requests';
import type { PrivateRequestRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useServerHandoff } from '../thread/use-server-handoff';
import { takeDraftAlong } from './drafts';
import { handoffTarget, type Shown } from './student-thread';

/**
 * The private chat that takes the place of the member's thread: `target` from the moment when there is to be one,
 * `entered` as soon as the app holds it. `closedRoom` never does.
 */
export function usePrivateRoom(
  request: PrivateRequestRecord | undefined,
  shown: Shown,
  closedRoom: string | undefined,
) {
  const own = useOwnPrivateRequestsStore();
  // As long as the server has told nothing, the device knows them from the chat list.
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

  // Whoever is in a chat stays there, also when it closes.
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
