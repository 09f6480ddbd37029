import { type ReactNode, useState } from 'react';
import { ApiError } from '@/lib/api-error';
import { refreshMe, sync, useStore } from '@/lib/store';
import { hasSynced } from '@/lib/store/chats/sync';
import { ScreenAwaited, useLoad } from '../kit';

async function firstSync(): Promise<void> {
  await Promise.all([sync(), useStore.getState().me === null && refreshMe()]);
  if (hasSynced()) return;
  throw useStore.getState().online ? new ApiError(500, 'server_error') : new ApiError(0, 'offline');
}

/** For notices that a chat or a right is missing: that isn't known before the first sync. */
export function OnceSynced({ children }: { children: ReactNode }) {
  const [isKnown] = useState(hasSynced);
  const { loaded, reload } = useLoad(isKnown ? null : 'chats', firstSync);
  return isKnown || loaded.kind === 'ready' ? (
    children
  ) : (
    <ScreenAwaited loaded={loaded} retry={reload} />
  );
}
