/*
 * Holds a component in one live meeting and mirrors that meeting's state into React. A non-null
 * token makes the effect join through `attend`; from then on, each event rereads the whole state,
 * cleans its names and merges it into the previous one before the caller's listener runs. When the
 * token changes or the screen closes, the cleanup leaves and resets the state, so the old meeting
 * is ended before the next begins.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import { t } from '@/i18n';
import { inOneLine, withoutOverrides } from '@/i18n/text';
import {
  type Meeting,
  type MeetingEvent,
  type MeetingManner,
  type MeetingState,
  useOpenMeeting,
} from '@/platform/meeting';
import { MicrophoneRefused } from '@/platform/meeting/microphone-refused';
import { errText } from '../error-texts';
import { sameJson } from '../same-json';
import { toast } from '../toast';
import { attend, isIn, switchMicrophone } from './attend';

const OUTSIDE: MeetingState = {
  participants: [],
  stageRequests: [],
  stageStatus: 'OFF_STAGE',
  audioEnabled: false,
  isSilenced: false,
};

const clean = (name: string): string => inOneLine(withoutOverrides(name));

/** Names come from the audio service, so they are cleaned here like the server's. */
const withCleanNames = ({ participants, stageRequests, ...rest }: MeetingState): MeetingState => ({
  ...rest,
  participants: participants.map((person) => ({ ...person, name: clean(person.name) })),
  stageRequests: stageRequests.map(({ userId, displayName }) => ({
    userId,
    displayName: clean(displayName),
  })),
});

const keep = <Part>(before: Part, now: Part): Part => (sameJson(before, now) ? before : now);

/** Keeps unchanged parts identical: effects don't run again, and only changed people render. */
function merge(before: MeetingState, now: MeetingState): MeetingState {
  // Matched by `rtkId`, not by position, so a person keeps the same object when others come or go.
  // If one of three people changes, the other two objects are reused.
  const known = new Map(before.participants.map((person) => [person.rtkId, person]));
  const participants = now.participants.map((person) =>
    keep(known.get(person.rtkId) ?? person, person),
  );
  // If nothing differs at all, the old state itself is returned and React skips the update.
  return keep(before, {
    ...now,
    stageRequests: keep(before.stageRequests, now.stageRequests),
    participants,
  });
}

interface Listeners {
  onEvent: (event: MeetingEvent, meeting: Meeting) => void;
  onJoined: (meeting: Meeting) => void;
  onFailed: (error: unknown) => void;
}

/** Keeps the user in the meeting of `token`, until that is null or the screen closes. */
export function useMeeting(token: string | null, manner: MeetingManner, listeners: Listeners) {
  const open = useOpenMeeting(manner);
  const [state, setState] = useState(OUTSIDE);
  const [meeting, setMeeting] = useState<Meeting | null>(null);
  // A ref, not state: a second press must see the change at once, before any new render.
  const isSwitching = useRef(false);

  const refresh = (from: Meeting) =>
    setState((before) => merge(before, withCleanNames(from.read())));
  const hear = useEffectEvent(listeners.onEvent);
  const join = useEffectEvent(listeners.onJoined);
  const fail = useEffectEvent(listeners.onFailed);
  // As an effect event, it reads the latest `open` and listeners, yet the effect depends on the
  // token alone. New callbacks therefore don't cause a leave and rejoin.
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
      // Comes first, because no callbacks follow it that could fill the state again after the
      // reset.
      end();
      setMeeting(null);
      setState(OUTSIDE);
    };
  }, [token]);

  return {
    /** Null until the user has joined. */
    meeting,
    state,
    refresh: () => {
      if (meeting) refresh(meeting);
    },
    /** Ignores presses during a change. Even after an error, `state` shows the real state. */
    toggleMicrophone: async () => {
      if (!meeting || isSwitching.current) return;
      isSwitching.current = true;
      try {
        await switchMicrophone(meeting);
      } catch (error) {
        const isRefused = error instanceof MicrophoneRefused;
        if (isIn(meeting)) toast(isRefused ? t('room.allowMicrophone') : errText(error), 'err');
      } finally {
        isSwitching.current = false;
        // After leaving, a refresh would overwrite the reset state with that of the old meeting.
        if (isIn(meeting)) refresh(meeting);
      }
    },
  };
}
