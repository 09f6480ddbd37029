import { AppState } from 'react-native';
import { subscribePrivateRequests } from '@/lib/private-requests';

/** On phones, the state may not be known yet. */
const isInFront = () => !AppState.currentState || AppState.currentState === 'active';

interface Watched {
  /** Without it, watches the requests of all groups. */
  groupId?: string;
  everyMs: number;
}

/**
 * Calls `refresh` now, when requests change, when the app returns to the foreground, and every
 * `everyMs`. Returns a function that ends it.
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
