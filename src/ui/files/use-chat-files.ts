import { useEffect, useRef, useState } from 'react';
import { ask } from '@/lib/ask';
import type { RetentionRecord } from '@/lib/records';
import { type Pages, useLoad, usePages } from '../kit';
import { type FilesPage, type FilesTab, getFiles, refreshed, withNextPage } from './pages';

export interface ChatFiles extends Pages<FilesPage> {
  /** How long the chat keeps its files, from the last answer that said so. */
  retention: RetentionRecord | undefined;
}

/** The files of one tab. Its further pages are kept when the tab is opened again. */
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
      // Answers about links usually leave the rules out.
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

/** Size and cost of the chat's files, for its team only. */
export function useChatStorage(chatId: string, isTeam: boolean) {
  const { loaded } = useLoad(isTeam ? chatId : null, () =>
    ask('GET /chats/:id/storage', { id: chatId }),
  );
  return {
    storage: loaded.kind === 'ready' ? loaded.value : undefined,
    isAwaited: isTeam && loaded.kind === 'loading',
  };
}
