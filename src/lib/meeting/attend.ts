import { Platform } from 'react-native';
import { t } from '@/i18n';
import type { Meeting, MeetingEvent, OpenMeeting } from '@/platform/meeting';
import { lockMedia } from '../media-focus';
import { atSignOut } from '../store/session/session-memory';
import { toast } from '../toast';

/** The meetings that the user is in. Only these may have the microphone open. */
const attended = new Set<Meeting>();

export const isIn = (meeting: Meeting): boolean => attended.has(meeting);

async function leave(meeting: Meeting): Promise<void> {
  attended.delete(meeting);
  await meeting.leave();
}

atSignOut(() => attended.forEach((meeting) => void leave(meeting)));

/** Turns the microphone off in all other meetings, so that only the newest one hears the user. */
export const muteOthers = (meeting?: Meeting): void =>
  attended.forEach((other) => {
    if (other !== meeting) void other.disableAudio().catch(() => undefined);
  });

/** On phones, other playback would take over the meeting's audio. */
const silenceMedia = () =>
  Platform.OS === 'web' ? () => undefined : lockMedia(() => toast(t('call.nothingElsePlays')));

export interface Attending {
  /** Called before the user joins. */
  onOpen: (meeting: Meeting) => void;
  onEvent: (event: MeetingEvent, meeting: Meeting) => void;
  onJoined: (meeting: Meeting) => void;
  onFailed: (error: unknown) => void;
}

/**
 * Joins the meeting of a token and stays until the returned function is called, which may be at any
 * time. After that, no callbacks follow, and a join that is still running is undone.
 */
export function attend(open: OpenMeeting, token: string, tell: Attending): () => void {
  let isOver = false;
  let meeting: Meeting | undefined;
  const unlockMedia = silenceMedia();
  const end = () => {
    isOver = true;
    if (meeting) void leave(meeting).then(unlockMedia);
    else unlockMedia();
  };

  const enter = async () => {
    const opened = await open(token);
    meeting = opened;
    if (isOver) return leave(opened);
    attended.add(opened);
    // The service reports some events just before it updates its state, which the handlers need.
    opened.follow((event) =>
      queueMicrotask(() => {
        if (!isOver) tell.onEvent(event, opened);
      }),
    );
    tell.onOpen(opened);
    await opened.join();
    if (isOver) return leave(opened); // leaving before the join had no effect
    muteOthers(opened);
    tell.onJoined(opened);
    return undefined;
  };
  enter().catch((error: unknown) => {
    if (isOver) return;
    end();
    tell.onFailed(error);
  });
  return end;
}

/** Turns the microphone on or off. If the user leaves while it opens, it is closed at once. */
export async function switchMicrophone(meeting: Meeting): Promise<void> {
  if (meeting.read().audioEnabled) {
    await meeting.disableAudio();
    return;
  }
  await meeting.enableAudio();
  if (isIn(meeting)) muteOthers(meeting);
  else await meeting.leave();
}
