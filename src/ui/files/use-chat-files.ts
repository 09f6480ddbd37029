import { useEffect, useRef, useState } from 'react';
import { ask } from '@/lib/ask';
import type { RetentionRecord } from '@/lib/records';
import { type Pages, useLoad, usePages } from '../kit';
import { type FilesPage, type FilesTab, getFiles, refreshed, withNextPage } from './pages';

export interface ChatFiles extends Pages<FilesPage> {
  /** How long the chat keeps its files, as the last tab that said so has it. */
  retention: RetentionRecord | undefined;
}

/** The files of one tab. Who comes back to it keeps the further pages. */
export function useChatFiles(chatId: string, tab: FilesTab): ChatFiles {
  const key = `${chatId}/${tab}`;
  const [retention, setRetention] = useState<RetentionRecord>();
  const latest = useRef<{ key: string; page: FilesPage | undefined }>({ key, page: undefined });

  const pages = usePages(
    key,
    async (before) => {
      const fresh = await getFiles(chatId, tab, before?.next);
      if (before) return fresh;
      const { storage_v2, ttl_days, retention_days } = fresh;
      // Links are no files: as a rule their answer leaves it out.
      if (tab !== 'links' || storage_v2 !== undefined || ttl_days !== undefined)
        setRetention({ storage_v2, ttl_days, retention_days });
      const { current } = latest;
      return refreshed(current.key === key ? current.page : undefined, fresh);
    },
    withNextPage,
  );
  const page = pages.loaded.kind === 'ready' ? pages.loaded.value : undefined;
  useEffect(() => {
    latest.current = { key, page };
  });
  return { ...pages, retention };
}

/** What the chat's files take and cost, for its team alone. */
export function useChatStorage(chatId: string, isTeam: boolean) {
  const { loaded } = useLoad(isTeam ? chatId : null, () =>
    ask('GET /chats/:id/storage', { id: chatId }),
  );
  return {
    storage: loaded.kind === 'ready' ? loaded.value : undefined,
    isAwaited: isTeam && loaded.kind === 'loading',
  };
}
