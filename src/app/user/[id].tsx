/*
 * Shows a user's profile by the id in the path, with an optional `chatId` passed along.
 */
import { useLocalSearchParams } from 'expo-router';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/profile/user/UserProfile')).UserProfile);

export default function User() {
  const { id, chatId } = useLocalSearchParams<{ id: string; chatId?: string }>();
  // Another `id` remounts the profile, so one user's state never appears under another.
  return <Body key={id} id={id} chatId={chatId} />;
}
