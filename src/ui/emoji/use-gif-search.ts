/*
 * Holds the query, the pages found so far and the loading state of a GIF or sticker search. A
 * change of type or trimmed query makes a new `load`, which restarts the effect and fetches from
 * offset 0. Further pages are appended when the list asks for them. A shared turn counter decides
 * whether an answer may still change the state.
 */
import { useCallback, useEffect, useRef, useState } from 'react';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { GifItemRecord } from '@/lib/records';

export type GifType = 'gifs' | 'stickers';

interface Found {
  items: readonly GifItemRecord[];
  /** Where the next page begins; null after the last one. */
  next?: number | null;
}

const PAUSE_MS = 350;

/**
 * Tells a provider that is switched off from an ordinary failure, which can be retried.
 */
const isOff = (error: unknown) =>
  error instanceof ApiError && (error.code === 'gifs_not_configured' || error.status === 503);

const fetchPage = (type: GifType, query: string, offset: number) =>
  ask('GET /gifs', { query: { type, q: query, offset } });

/** Searches shortly after the last keystroke. Answers to earlier searches are ignored. */
export function useGifSearch(type: GifType) {
  const [query, setQuery] = useState('');
  const [found, setFound] = useState<Found>({ items: [], next: 0 });
  const [state, setState] = useState<'loading' | 'ready' | 'failed' | 'off'>('loading');
  // Raised by each load and each cleanup. An answer counts only while its own number is still the
  // current one.
  const turn = useRef(0);
  const wanted = query.trim();

  const load = useCallback(
    async (offset: number) => {
      turn.current += 1;
      const mine = turn.current;
      setState('loading');
      try {
        const { items, next } = await fetchPage(type, wanted, offset);
        if (mine !== turn.current) return;
        // Offset 0 replaces the old results; other offsets append to them.
        setFound((before) => ({ items: offset === 0 ? items : [...before.items, ...items], next }));
        setState('ready');
      } catch (error) {
        if (mine !== turn.current) return;
        if (offset === 0) setFound({ items: [], next: 0 });
        setState(isOff(error) ? 'off' : 'failed');
      }
    },
    [type, wanted],
  );
  useEffect(() => {
    // An empty query loads at once, so opening the grid has no pause.
    const timer = setTimeout(() => void load(0), wanted ? PAUSE_MS : 0);
    return () => {
      clearTimeout(timer);
      // Clearing the timer cannot stop a request already sent, so its turn is ended as well.
      turn.current += 1;
    };
  }, [load, wanted]);

  const { items, next } = found;
  return {
    query,
    setQuery,
    items,
    state,
    /** Shown in place of the results if there are none. */
    problem:
      state === 'off'
        ? t('EmojiGifPanel.gifsArentEnabledYetEmojigifpanel')
        : state === 'failed'
          ? t('EmojiGifPanel.couldntLoadResultsEmojigifpanel')
          : state === 'ready' && items.length === 0
            ? t('chats.noResultsChats')
            : null,
    loadMore: () => {
      // Requiring 'ready' ignores calls during a load or after a failure, so a page is not
      // appended twice.
      if (state === 'ready' && next != null && items.length > 0) void load(next);
    },
    // A failed later page keeps `next`, so with `next` at 50 the retry asks for 50 again. A failed
    // first page has reset it to 0.
    retry: () => void load(next ?? 0),
  };
}
