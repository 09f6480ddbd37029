/*
 * Wraps each of the host's actions as a change with its own matter, so that work in progress can
 * be told apart. The mode, the end of the room and blocking go to the server; granting, refusing
 * and taking off the stage go through the meeting.
 */
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { toast } from '@/lib/toast';
import type { Meeting } from '@/platform/meeting';
import { useChanges } from '../kit';
import type { RoomMode } from './modes';

/** The host's actions. Each shows its own error; the room shows the result to everybody. */
export function useHostActions(chatId: string, meeting: Meeting | null) {
  const [changing, change] = useChanges();
  // The async wrapper makes a promise of whatever `work` returns, even of the undefined that a
  // null `meeting` gives.
  const act = (
    matter: Parameters<typeof change>[0],
    work: () => Promise<unknown> | undefined,
    success?: string,
  ) =>
    void change(matter, async () => work(), {
      done: () => {
        if (success !== undefined) toast(success);
      },
    });

  return {
    isEnding: changing.has('end'),
    setMode: (mode: RoomMode) =>
      act({ of: 'mode', to: mode }, () =>
        carryOut('POST /chats/:id/room/mode', { id: chatId, body: { mode } }),
      ),
    end: () => act('end', () => carryOut('POST /chats/:id/room/end', { id: chatId })),
    // The meeting's actions take an `rtkId`, while `blockMicrophone` takes a `uid`. The two must
    // not be mixed up.
    letSpeak: (id: string) => act({ of: id, to: 'speak' }, () => meeting?.grantAccess([id])),
    refuse: (id: string) => act({ of: id, to: 'listen' }, () => meeting?.denyAccess([id])),
    takeOffStage: (id: string) =>
      act({ of: id, to: 'leave' }, () => meeting?.kick([id]), t('room.removeFromStageId')),
    // Blocks and unblocks with the same request. Only blocking shows a toast.
    blockMicrophone: (uid: string, banned: boolean) =>
      act(
        { of: uid, to: banned ? 'silent' : 'heard' },
        () => carryOut('POST /chats/:id/room/ban', { id: chatId, body: { user_id: uid, banned } }),
        banned ? t('room.microphoneBlockedId') : undefined,
      ),
  };
}

export type HostActions = ReturnType<typeof useHostActions>;
