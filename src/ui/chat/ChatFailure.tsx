import { type ErrorBoundaryProps, useLocalSearchParams } from 'expo-router';
import { forgetHistory } from '@/lib/store';
import { ScreenFailure } from '../common/ScreenFailure';

/** Stands in for a chat that could not be drawn. Another try doesn't stumble over what the device has of it. */
export function ChatFailure({ retry, ...failure }: ErrorBoundaryProps) {
  const { id } = useLocalSearchParams<{ id: string }>();
  const tryAnew = async () => {
    await forgetHistory(id);
    await retry();
  };
  return <ScreenFailure {...failure} retry={tryAnew} />;
}
