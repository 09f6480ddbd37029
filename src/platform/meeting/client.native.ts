import { useRealtimeKitClient } from '@cloudflare/realtimekit-react-native';
import type { OpenMeeting } from '.';
import { adaptMeeting } from './hosted';

/** The hosted service's client, which phones have by a hook only. */
export function useMeetingClient(): OpenMeeting {
  const [, init] = useRealtimeKitClient();
  // With microphone and camera off.
  return async (authToken) =>
    adaptMeeting(await init({ authToken, defaults: { audio: false, video: false } }));
}
