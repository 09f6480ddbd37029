import { refreshMe } from '@/lib/store';
import { ScreenAwaited, useLoad } from '../kit';

/** Shown while the account loads: after a link or a sign-in, a screen may open before it. */
export function AccountAwaited() {
  const { loaded, reload } = useLoad('account', refreshMe);
  return <ScreenAwaited loaded={loaded} retry={reload} />;
}
