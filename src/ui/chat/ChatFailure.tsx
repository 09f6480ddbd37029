import { type ErrorBoundaryProps, useLocalSearchParams } from 'expo-router';
import { forgetHistory } from '@/lib/store';
import { ScreenFailure } from '../common/ScreenFailure';

/** Shown when a chat fails to render. A retry first drops the stored history, a possible cause. */
export function ChatFailure({ retry, ...failure }: ErrorBoundaryProps) {
  const { id } = useLocalSearchParams<{ id: string }>();
  const tryAnew = async () => {
    await forgetHistory(id);
    await retry();
  };
  return <ScreenFailure {...failure} retry={tryAnew} />;
}
