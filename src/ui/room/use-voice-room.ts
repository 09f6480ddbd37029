import { useEffect, useEffectEvent, useState } from 'react';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import { useMeeting } from '@/lib/meeting/use-meeting';
import type { RoomSeatAnswer } from '@/lib/records';
import { closeChat, openChat, realtimeHold, useStore } from '@/lib/store';
import { refetchChat } from '@/lib/store/chats/refetch-chat';
import { toast } from '@/lib/toast';
import { haptic } from '@/platform/haptics';
import type { Meeting, MeetingEvent } from '@/platform/meeting';
import { useBackOnce, useScreenFocus } from '../kit';
import { useModeration } from './use-moderation';

/** The service's error text, without its number and module name. */
const inWords = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error))
    .replace(/\[ERR\d+\]:\s*\{\w+\}\s*/, '')
    .slice(0, 80);

/** Ignores errors that don't affect the room. */
const unheard = () => undefined;

/** Keeps the chat's messages and the room's rules up to date, in the background too. */
function useLiveChat(id: string): void {
  const isFocused = useScreenFocus();
  useEffect(() => {
    // Opens the chat at its end, however much is unread: the room's messages are there.
    if (isFocused) void openChat(id, undefined, useStore.getState().chats[id]?.last_seq);
  }, [id, isFocused]);
  useEffect(() => {
    realtimeHold.room = true;
    return () => {
      realtimeHold.room = false;
      closeChat(id);
    };
  }, [id]);
}

/**
 * Joins the voice room of a chat when its screen opens, and applies its rules until the room ends
 * or the user leaves.
 */
export function useVoiceRoom(id: string) {
  useLiveChat(id);
  const chat = useStore((state) => state.chats[id]);
  const [seat, setSeat] = useState<RoomSeatAnswer | null>(null);
  const [isOver, setOver] = useState(false);
  /** The last speaker. The service reports a change of speaker, and nothing while one goes on. */
  const [speaker, setSpeaker] = useState<string | null>(null);
  useBackOnce(isOver);

  const fail = (error: unknown) => {
    toast(errText(error), 'err');
    setOver(true);
  };
  const isHost = seat?.role === 'host';

  useEffect(() => {
    let isHere = true;
    const join = async () => {
      const answer = await carryOut('POST /chats/:id/room/join', { id });
      // The socket may not have reported a room that has just been started.
      if (isHere && !useStore.getState().chats[id]?.room) await refetchChat(id);
      if (isHere) setSeat(answer);
    };
    join().catch((error: unknown) => {
      if (isHere) fail(error);
    });
    return () => {
      isHere = false;
    };
  }, [id]);

  const hear = (event: MeetingEvent, meeting: Meeting) => {
    switch (event.type) {
      case 'activeSpeaker':
        setSpeaker(event.rtkId);
        break;
      case 'stageRequestApproved':
        if (meeting.read().stageStatus === 'ON_STAGE') break; // the host has pressed twice
        haptic('success');
        toast(t('room.theAdminAllowedYouToSpeakId'));
        void joinStage(meeting);
        break;
      case 'stageRequestRejected':
        toast(t('room.theAdminHasntGivenYouPermissionToId'));
        break;
      case 'roomLeft':
        if (event.isLost) fail(new ApiError(0, 'offline'));
        else end();
        break;
      default:
    }
  };
  const manner = {
    isAtEar: false,
    title: t('room.voiceRoomId'),
    text: t('room.tapToReturn'),
  };
  const audio = useMeeting(isOver ? null : (seat?.token ?? null), manner, {
    onEvent: hear,
    onFailed: fail,
    onJoined: (meeting) => {
      if (isHost) void meeting.joinStage().catch(unheard);
    },
  });
  const { meeting, state, refresh } = audio;
  const { participants, stageRequests, stageStatus, audioEnabled } = state;

  async function joinStage(from: Meeting | null = meeting): Promise<void> {
    try {
      await from?.joinStage();
    } catch (error) {
      toast(t('room.couldntTurnOnTheMicrophoneId') + inWords(error), 'err');
    }
    refresh();
  }

  function end(why: 'over' | 'removed' = 'over'): void {
    if (why === 'over') toast(t('room.theVoiceRoomHasEndedId'));
    else toast(errText(new ApiError(403, 'not_member')), 'err');
    setOver(true);
  }

  const room = chat?.room ?? null;
  const isSignedIn = useStore(({ me }) => me !== null);
  const isInside = seat !== null && !isOver && isSignedIn;
  /** A user who comes by a link may be in the room before the chat is in the store. */
  const [wasMember, setWasMember] = useState(false);
  if (chat?.role && !wasMember) setWasMember(true);
  // Leaves the room if the user was removed from the chat: their microphone may be open.
  const isRemoved = wasMember && !chat?.role;
  const hasEnded = chat !== undefined && room === null;
  const ending = !isInside ? null : isRemoved ? 'removed' : hasEnded ? 'over' : null;
  const endNow = useEffectEvent(end);
  useEffect(() => {
    if (ending) endNow(ending);
  }, [ending]);

  // Mutes a user who is off the stage, whoever removed them.
  const isOnStage = stageStatus === 'ON_STAGE';
  const isHeardOffStage = audioEnabled && !isOnStage;
  useEffect(() => {
    if (isHeardOffStage) void meeting?.disableAudio().catch(unheard);
  }, [isHeardOffStage, meeting]);

  useModeration(isHost ? meeting : null, room, state);

  return {
    chat,
    room,
    /** The server hasn't let the user in yet. */
    isWaiting: seat === null,
    isHost,
    isOnStage,
    participants,
    /** The raised hands, for the host only. */
    hands: isHost ? stageRequests : [],
    stageStatus,
    isMuted: !audioEnabled,
    speaker,
    isSilenced: state.isSilenced,
    meeting,
    toggleMicrophone: audio.toggleMicrophone,
    joinStage: () => joinStage(),
    leave: () => setOver(true),
  };
}

export type RoomVisit = ReturnType<typeof useVoiceRoom>;
