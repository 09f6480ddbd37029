/*
 * Shows the voice room whose id is in the path.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const VoiceRoom = lazyScreen(
  async () => (await import('@/ui/room/VoiceRoom')).VoiceRoom,
  'room.voiceRoomId',
);

export default function VoiceRoomScreenRoute() {
  const { id } = useLocalSearchParams<{ id: string }>();
  // The key makes React mount a fresh room when `id` changes, so no state carries over.
  return <VoiceRoom key={id} id={id} />;
}
