import { useState } from 'react';
import { ask } from '@/lib/ask';
import type { ChatRecord, StorageMode } from '@/lib/records';
import { useStore } from '@/lib/store';
import { useLoad } from '../../kit';
import { resolveStorageMode } from './cleanup';

/** A community of the user's own, whose list of files tells what the list of groups may leave out. */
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
 * Whether attachments can be deleted now. `listed` is what the list of groups says about it, `isListed` that it says
 * anything. What a cleanup has met counts for more, as long as the screen is open.
 */
export function useStorageMode(listed: unknown) {
  const [reported, setReported] = useState<StorageMode>();
  const probeGroup = useStore(({ chats }) => Object.values(chats).find(isProbeGroup)?.id ?? null);
  const { loaded, reload, show } = useLoad(probeGroup, () => probeMemberMode(probeGroup!));
  const isOnForMember = loaded.kind === 'ready' && loaded.value;
  const mode = reported ?? resolveStorageMode(listed, isOnForMember);

  /** Asks once more before anything is deleted, where only the probe has allowed it. */
  const verifyMode = async (): Promise<StorageMode> => {
    if (mode !== 'on' || probeGroup === null || listed !== undefined) return mode;
    const isStillOn = await probeMemberMode(probeGroup);
    show(isStillOn);
    return resolveStorageMode(undefined, isStillOn);
  };
  return { mode, verifyMode, onModeChange: setReported, reloadMode: reload };
}
