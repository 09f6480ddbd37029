import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { isSettled } from '@/lib/shell/guards';
import { keepJoin } from '@/lib/shell/saved-links';
import { useStore } from '@/lib/store';
import { lazyScreen } from '@/ui/common/lazy-screen';

const Body = lazyScreen(async () => (await import('@/ui/joining/paid/JoinPaid')).JoinPaid);

/** Starts a paid membership, and stores the link while the buyer signs in. */
export default function Join() {
  const { id, s } = useLocalSearchParams<{ id: string; s?: string }>();
  const isSignedIn = useStore(isSettled);
  useEffect(() => {
    if (!isSignedIn) keepJoin(id, s);
  }, [id, isSignedIn, s]);
  return <Body id={id} session={s} />;
}
