import type RealtimeKitClient from '@cloudflare/realtimekit';
import { useRealtimeKitClient } from '@cloudflare/realtimekit-react-native';
import type { MeetingManner, OpenMeeting } from '.';
import { beginConversation } from './conversation';
import { adaptMeeting } from './hosted';

/** Switches to the earpiece. Without headphones, the service starts with the loudspeaker. */
async function holdToEar({ self }: RealtimeKitClient) {
  if (self.getCurrentDevices().speaker?.deviceId !== 'speaker') return;
  const devices = await self.getSpeakerDevices();
  const earpiece = devices.find(({ deviceId }) => deviceId === 'earpiece');
  if (earpiece) await self.setDevice(earpiece);
}

/** The hosted service's client, which phones get only from a hook. */
export function useMeetingClient(manner: MeetingManner): OpenMeeting {
  const [, init] = useRealtimeKitClient();
  return async (authToken) => {
    const conversation = beginConversation(manner);
    try {
      // With microphone and camera off.
      const client = await init({ authToken, defaults: { audio: false, video: false } });
      const meeting = adaptMeeting(client);
      // If this fails, the loudspeaker stays on.
      if (client && manner.isAtEar) await holdToEar(client).catch(() => undefined);
      return {
        ...meeting,
        async enableAudio() {
          await meeting.enableAudio();
          conversation.goOn();
        },
        async leave() {
          await meeting.leave();
          await conversation.end();
        },
      };
    } catch (error) {
      await conversation.end();
      throw error;
    }
  };
}
