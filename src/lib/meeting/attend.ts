import { Platform } from 'react-native';
import { t } from '@/i18n';
import type { Meeting, MeetingEvent, OpenMeeting } from '@/platform/meeting';
import { lockMedia } from '../media-focus';
import { atSignOut } from '../store/session/session-memory';
import { toast } from '../toast';

/** The meetings that the user is in. Nowhere else may a microphone be open. */
const attended = new Set<Meeting>();

export const isIn = (meeting: Meeting): boolean => attended.has(meeting);

async function leave(meeting: Meeting): Promise<void> {
  attended.delete(meeting);
  await meeting.leave();
}

atSignOut(() => attended.forEach((meeting) => void leave(meeting)));

/** Whoever goes from one meeting into another is heard in the newer one alone. */
const muteOthers = (meeting: Meeting): void =>
  attended.forEach((other) => {
    if (other !== meeting) void other.disableAudio().catch(() => undefined);
  });

/** What plays on a phone would take the sound from those who talk. */
const silenceMedia = () =>
  Platform.OS === 'web' ? () => undefined : lockMedia(() => toast(t('call.nothingElsePlays')));

export interface Attending {
  /** Before the user is in it. */
  onOpen: (meeting: Meeting) => void;
  onEvent: (event: MeetingEvent, meeting: Meeting) => void;
  onJoined: (meeting: Meeting) => void;
  onFailed: (error: unknown) => void;
}

/**
 * Goes into the meeting of a token and stays until the answered function is called, at whatever moment that is: from
 * then on nothing more is told, and what was still under way lets go again.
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
    // The service tells of some events just before its state is so: only then may be done what they allow.
    opened.follow((event) =>
      queueMicrotask(() => {
        if (!isOver) tell.onEvent(event, opened);
      }),
    );
    tell.onOpen(opened);
    await opened.join();
    if (isOver) return leave(opened); // before it had joined there was nothing to leave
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

/** Turns the user's microphone on or off. One that opens only after they have left is closed at once. */
export async function switchMicrophone(meeting: Meeting): Promise<void> {
  if (meeting.read().audioEnabled) {
    await meeting.disableAudio();
    return;
  }
  await meeting.enableAudio();
  if (isIn(meeting)) muteOthers(meeting);
  else await meeting.leave();
}
