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

/** The service's own words without their number and the name of its module. */
const inWords = (error: unknown): string =>
  (error instanceof Error ? error.message : String(error))
    .replace(/\[ERR\d+\]:\s*\{\w+\}\s*/, '')
    .slice(0, 80);

/** The room goes on as it is. */
const unheard = () => undefined;

/** The chat's messages and the room's rules stay current, in the background too. */
function useLiveChat(id: string): void {
  const isFocused = useScreenFocus();
  useEffect(() => {
    // At its end, however much is unread: what is said in the room stands there.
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

/** Joins the voice room of a chat as its screen opens, and keeps to its rules until the room or the visit ends. */
export function useVoiceRoom(id: string) {
  useLiveChat(id);
  const chat = useStore((state) => state.chats[id]);
  const [seat, setSeat] = useState<RoomSeatAnswer | null>(null);
  const [isOver, setOver] = useState(false);
  /** Who was heard last: the service tells when somebody else speaks, and nothing while the same one goes on. */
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
      // A room that has just been started may be known here before the socket tells of it.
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
  /** Whoever comes by a link may be in the room before the chat is known here. */
  const [wasMember, setWasMember] = useState(false);
  if (chat?.role && !wasMember) setWasMember(true);
  // Nobody stays in the room of a chat that they were removed from, least of all with an open microphone.
  const isRemoved = wasMember && !chat?.role;
  const hasEnded = chat !== undefined && room === null;
  const ending = !isInside ? null : isRemoved ? 'removed' : hasEnded ? 'over' : null;
  const endNow = useEffectEvent(end);
  useEffect(() => {
    if (ending) endNow(ending);
  }, [ending]);

  // Whoever is off the stage isn't heard, whoever has taken them off it.
  const isOnStage = stageStatus === 'ON_STAGE';
  const isHeardOffStage = audioEnabled && !isOnStage;
  useEffect(() => {
    if (isHeardOffStage) void meeting?.disableAudio().catch(unheard);
  }, [isHeardOffStage, meeting]);

  useModeration(isHost ? meeting : null, room, state);

  return {
    chat,
    room,
    /** Until the server has let the user in. */
    isWaiting: seat === null,
    isHost,
    isOnStage,
    participants,
    /** The hands that the host sees. */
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
