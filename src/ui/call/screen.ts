import { lazyScreen } from '../common/lazy-screen';
import { useCodeAhead } from '../kit';

export const CallScreen = lazyScreen(async () => (await import('./CallScreen')).CallScreen);

/**
 * Fetches the screen before anybody calls: on a slow line it would come late, and after an update
 * the server no longer has the old file.
 */
export function CallAwaited(): null {
  useCodeAhead(CallScreen.fetchAhead);
  return null;
}
