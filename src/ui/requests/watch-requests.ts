import { AppState } from 'react-native';
import { subscribePrivateRequests } from '@/lib/private-requests';

/** Phones may not have told yet whether the app is in front. */
const isInFront = () => !AppState.currentState || AppState.currentState === 'active';

interface Watched {
  /** Only this group's requests; those of all groups without it. */
  groupId?: string;
  everyMs: number;
}

/**
 * Has a screen with requests to decide ask the server again whenever something may have changed there: now, at each
 * news of them, when the app comes back, and every so often. It gives what ends that.
 */
export function watchRequests({ groupId, everyMs }: Watched, refresh: () => void): () => void {
  const refreshInFront = () => {
    if (isInFront()) refresh();
  };
  refreshInFront();
  const end = subscribePrivateRequests((chatId) => {
    if (groupId === undefined || chatId === groupId) refreshInFront();
  });
  const listener = AppState.addEventListener('change', (next) => {
    if (next === 'active') refresh();
  });
  const timer = setInterval(refreshInFront, everyMs);
  return () => {
    end();
    listener.remove();
    clearInterval(timer);
  };
}
