import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { isSettled } from '@/lib/shell/guards';
import { keepInvite } from '@/lib/shell/saved-links';
import { useStore } from '@/lib/store';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(
  async () => (await import('@/ui/joining/InviteScreen')).InviteScreen,
  'i.inviteToken',
);

/** Shows an invitation, and stores it while the user signs in. */
export default function Invite() {
  const { token } = useLocalSearchParams<{ token: string }>();
  const isSignedIn = useStore(isSettled);
  useEffect(() => {
    if (!isSignedIn) keepInvite(token);
  }, [isSignedIn, token]);
  return <Body token={token} />;
}
