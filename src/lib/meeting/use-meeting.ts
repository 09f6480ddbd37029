import { useEffect, useEffectEvent, useRef, useState } from 'react';
import {
  type Meeting,
  type MeetingEvent,
  type MeetingState,
  useOpenMeeting,
} from '@/platform/meeting';
import { errText } from '../error-texts';
import { sameJson } from '../same-json';
import { toast } from '../toast';
import { attend, switchMicrophone } from './attend';

const OUTSIDE: MeetingState = {
  participants: [],
  stageRequests: [],
  stageStatus: 'OFF_STAGE',
  audioEnabled: false,
};

/** What hasn't changed keeps its identity, so that nobody acts upon it again. */
function merge(before: MeetingState, now: MeetingState): MeetingState {
  if (sameJson(before, now)) return before;
  const { stageRequests, participants } = before;
  return {
    ...now,
    stageRequests: sameJson(stageRequests, now.stageRequests) ? stageRequests : now.stageRequests,
    participants: sameJson(participants, now.participants) ? participants : now.participants,
  };
}

interface Listeners {
  onEvent: (event: MeetingEvent, meeting: Meeting) => void;
  onJoined: (meeting: Meeting) => void;
  onFailed: (error: unknown) => void;
}

/** Keeps the user in the meeting of a token, until that is null or the screen closes. */
export function useMeeting(token: string | null, listeners: Listeners) {
  const open = useOpenMeeting();
  const [state, setState] = useState(OUTSIDE);
  const [meeting, setMeeting] = useState<Meeting | null>(null);
  const isSwitching = useRef(false);

  const refresh = (from: Meeting) => setState((before) => merge(before, from.read()));
  const hear = useEffectEvent(listeners.onEvent);
  const join = useEffectEvent(listeners.onJoined);
  const fail = useEffectEvent(listeners.onFailed);
  const begin = useEffectEvent((of: string) =>
    attend(open, of, {
      onOpen: refresh,
      onEvent(event, from) {
        refresh(from);
        hear(event, from);
      },
      onJoined(joined) {
        refresh(joined);
        setMeeting(joined);
        join(joined);
      },
      onFailed: (error) => fail(error),
    }),
  );

  useEffect(() => {
    if (token === null) return undefined;
    const end = begin(token);
    return () => {
      end();
      setMeeting(null);
      setState(OUTSIDE);
    };
  }, [token]);

  return {
    /** Null until the user is in it. */
    meeting,
    state,
    refresh: () => {
      if (meeting) refresh(meeting);
    },
    /** One change at a time. Whatever comes of it, the state tells how the microphone really stands. */
    toggleMicrophone: async () => {
      if (!meeting || isSwitching.current) return;
      isSwitching.current = true;
      try {
        await switchMicrophone(meeting);
      } catch (error) {
        toast(errText(error), 'err');
      } finally {
        isSwitching.current = false;
        refresh(meeting);
      }
    },
  };
}
