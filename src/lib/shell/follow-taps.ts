import { forgetLastTap, lastTap, type NoticeTap, onTap } from '@/platform/push';
import { router } from '../navigation';
import { openFromNotification, type PushPayloadRecord } from './notification-taps';

/**
 * Follows tapped notices, the one that opened the app among them, each once. `isCurrent` says whether their user
 * is still there. Gives the function that ends it.
 */
export function followTaps(isCurrent: () => boolean): () => void {
  const followed = new Set<string>();
  const follow = (tap: NoticeTap) => {
    const key = `${tap.id}:${tap.action}`;
    if (followed.has(key)) return;
    followed.add(key);
    router.run(() => {
      if (lastTap()?.id === tap.id) forgetLastTap(); // else the next sign-in would follow it again
      void openFromNotification(tap.data as PushPayloadRecord | null, isCurrent);
    }, isCurrent);
  };
  const stop = onTap(follow);
  const first = lastTap();
  if (first) follow(first);
  return stop;
}
