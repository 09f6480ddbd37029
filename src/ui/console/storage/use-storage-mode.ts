import { useState } from 'react';
import { ask } from '@/lib/ask';
import type { ChatRecord, StorageMode } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useLoad } from '../../kit';
import { resolveStorageMode } from './cleanup';

/** A community of the user. Its list of files tells the mode if the list of groups doesn't. */
const isProbeGroup = ({ role, parent, kind }: ChatRecord) =>
  !!role && !parent && (kind === 'group' || kind === 'community');

async function probeMemberMode(chatId: string): Promise<boolean> {
  try {
    const query = { type: 'media', before: 1 } as const;
    return (await ask('GET /chats/:id/files', { id: chatId, query })).storage_v2 === true;
  } catch {
    return false;
  }
}

/**
 * Whether attachments can be deleted now. `listed` is what the list of groups says about it, if
 * anything. An answer to a cleanup overrides it while the screen is open.
 */
export function useStorageMode(listed: unknown) {
  const [reported, setReported] = useState<StorageMode>();
  const probeGroup = useStore(({ chats }) => Object.values(chats).find(isProbeGroup)?.id ?? null);
  const { loaded, reload, show } = useLoad(probeGroup, () => probeMemberMode(probeGroup!));
  const isOnForMember = loaded.kind === 'ready' && loaded.value;
  const mode = reported ?? resolveStorageMode(listed, isOnForMember);

  /** Checks again before a deletion, if only the probe has allowed it. */
  const verifyMode = async (): Promise<StorageMode> => {
    if (mode !== 'on' || probeGroup === null || listed !== undefined) return mode;
    const isStillOn = await probeMemberMode(probeGroup);
    show(isStillOn);
    return resolveStorageMode(undefined, isStillOn);
  };
  return { mode, verifyMode, onModeChange: setReported, reloadMode: reload };
}
