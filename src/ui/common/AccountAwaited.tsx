import { refreshMe } from '@/lib/store';
import { ScreenAwaited, useLoad } from '../kit';

/** Whoever comes by a link, or right after signing in, may be here before their account is. */
export function AccountAwaited() {
  const { loaded, reload } = useLoad('account', refreshMe);
  return <ScreenAwaited loaded={loaded} retry={reload} />;
}
