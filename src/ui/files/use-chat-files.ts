import { useEffect, useRef, useState } from 'react';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import type { ChatStorageAnswer, RetentionRecord } from '@/lib/records';
import { type Loaded, useLoad } from '../kit';
import { type FilesPage, type FilesTab, getFiles, refreshed, withNextPage } from './pages';

/** What becomes of the next page. */
type Paging = { kind: 'idle' } | { kind: 'loading' } | { kind: 'failed'; error: unknown };
const IDLE: Paging = { kind: 'idle' };

export interface ChatFiles {
  loaded: Loaded<FilesPage>;
  reload: () => void;
  /** Shows a change until the server has told it. */
  show: (page: FilesPage) => void;
  paging: Paging;
  loadMore: () => void;
  /** How long the chat keeps its files, as the last tab that said so has it. */
  retention: RetentionRecord | undefined;
}

/** The files of one tab. A page that comes late, for another tab or after a reload, changes nothing. */
export function useChatFiles(chatId: string, tab: FilesTab): ChatFiles {
  const key = `${chatId}/${tab}`;
  const [retention, setRetention] = useState<RetentionRecord>();
  const latest = useRef<{ key: string; page: FilesPage | undefined }>({ key, page: undefined });

  const { loaded, reload, show } = useLoad(key, async () => {
    const fresh = await getFiles(chatId, tab);
    const { storage_v2, ttl_days, retention_days } = fresh;
    // Links are no files: as a rule their answer leaves it out.
    if (tab !== 'links' || storage_v2 !== undefined || ttl_days !== undefined)
      setRetention({ storage_v2, ttl_days, retention_days });
    const { current } = latest;
    return refreshed(current.key === key ? current.page : undefined, fresh);
  });
  const page = loaded.kind === 'ready' ? loaded.value : undefined;
  useEffect(() => {
    latest.current = { key, page };
  });

  const [paging, setPaging] = useState<{ key: string; state: Paging }>({ key, state: IDLE });
  const running = useRef<string>(undefined);
  const loadMore = async () => {
    const cursor = page?.next;
    if (!cursor || running.current === key) return;
    running.current = key;
    setPaging({ key, state: { kind: 'loading' } });
    let state = IDLE;
    try {
      const more = await getFiles(chatId, tab, cursor);
      const { current } = latest;
      if (current.key === key && current.page?.next === cursor)
        show(withNextPage(current.page, more));
    } catch (error) {
      state = { kind: 'failed', error };
    }
    if (running.current !== key) return; // another tab's page is on its way
    running.current = undefined;
    setPaging({ key, state });
  };

  return {
    loaded,
    reload,
    show,
    paging: paging.key === key ? paging.state : IDLE,
    loadMore: () => void loadMore(),
    retention,
  };
}

/** What the chat's files take and cost, for its team alone; undefined until it is known. */
export function useChatStorage(chatId: string, isStaff: boolean): ChatStorageAnswer | undefined {
  const { loaded } = useLoad(isStaff ? chatId : null, () =>
    ask<ChatStorageAnswer>('GET', path`/chats/${chatId}/storage`),
  );
  return loaded.kind === 'ready' ? loaded.value : undefined;
}
