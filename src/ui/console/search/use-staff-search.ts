import { useState } from 'react';
import { ask } from '@/lib/ask';
import type { SearchHitRecord } from '@/lib/records';
import { type Pages, usePages } from '../../kit';

/** `place` is unique in the list, since a message may be found twice. */
export type Hit = SearchHitRecord & { place: number };

interface Found {
  word: string;
  hits: readonly Hit[];
  /** The number of communities searched so far. */
  communities: number;
  next: number | null;
}

export type SearchResults = Pages<Found>;

async function find(word: string, before?: Found): Promise<Found> {
  const offset = before?.next ?? 0;
  const { hits, scanned, next } = await ask('GET /admin/search', { query: { q: word, offset } });
  const count = before?.hits.length ?? 0;
  return {
    word,
    hits: hits.map((hit, index) => ({ ...hit, place: count + index })),
    communities: offset + scanned,
    next: next ?? null,
  };
}

/**
 * Searches all communities, a batch at a time. Earlier results stay until the next word's answer
 * arrives, and also if its search fails.
 */
export function useStaffSearch() {
  const [word, setWord] = useState<string | null>(null);
  const [running, setRunning] = useState(0);
  const results: SearchResults = usePages(
    word === null ? null : 'search',
    async (before) => {
      setRunning((count) => count + 1);
      try {
        return await find(before?.word ?? word!, before);
      } finally {
        setRunning((count) => count - 1);
      }
    },
    (shown, more) => ({ ...more, hits: [...shown.hits, ...more.hits] }),
    { stays: true, untilDenied: true },
  );
  const search = (next: string) => {
    setWord(next);
    results.reload();
  };
  return { results, search, isSearching: running > 0 };
}
