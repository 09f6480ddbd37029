import { forgetLastTap, lastTap, type NoticeTap, onTap } from '@/platform/push';
import { router } from '../navigation';
import { openFromNotification, type PushPayloadRecord } from './notification-taps';

/**
 * Follows tapped notifications, including the one that opened the app, each once. `isCurrent`
 * returns false once their user is gone. Returns a function that stops it.
 */
export function followTaps(isCurrent: () => boolean): () => void {
  const followed = new Set<string>();
  const follow = (tap: NoticeTap) => {
    const key = `${tap.id}:${tap.action}`;
    if (followed.has(key)) return;
    followed.add(key);
    router.run(() => {
      // Otherwise the next sign-in would follow it again.
      if (lastTap()?.id === tap.id) forgetLastTap();
      void openFromNotification(tap.data as PushPayloadRecord | null, isCurrent);
    }, isCurrent);
  };
  const stop = onTap(follow);
  const first = lastTap();
  if (first) follow(first);
  return stop;
}
