import type { MeetingManner, OpenMeeting } from '.';
import { needed } from '../needed-code';

/** With microphone and camera off. */
const open: OpenMeeting = async (authToken) => {
  const [{ default: client }, { adaptMeeting }] = await needed(
    Promise.all([import('@cloudflare/realtimekit'), import('./hosted')]),
  );
  const meeting = await client.init({
    authToken,
    defaults: { audio: false, video: false },
    // The client then plays the participants' audio by itself.
    modules: { experimentalAudioPlayback: true },
  });
  return adaptMeeting(meeting);
};

/** The hosted service's client. */
export const useMeetingClient = (_manner: MeetingManner) => open;
