import { useLocalSearchParams } from 'expo-router';
import { useEffect } from 'react';
import { router } from '@/lib/navigation';
import { isSettled } from '@/lib/shell/guards';
import { keepJoin } from '@/lib/shell/saved-links';
import { useStore } from '@/lib/store';
import { NotBuiltYet } from '@/ui/shell/NotBuiltYet';

/** Where a paid membership begins. It waits while its buyer signs in. */
export default function Join() {
  const { id, s } = useLocalSearchParams<{ id: string; s?: string }>();
  const isSignedIn = useStore(isSettled);
  useEffect(() => {
    if (isSignedIn) return;
    keepJoin(id, s);
    router.replace('/(auth)/email');
  }, [id, isSignedIn, s]);
  return <NotBuiltYet />;
}
