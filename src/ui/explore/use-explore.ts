import { useRef, useState } from 'react';
import { ask } from '@/lib/ask';
import type { ExploreResultRecord } from '@/lib/records';
import { completeExplore } from '@/lib/records/complete';
import { useStore } from '@/lib/store';
import { steadyNow } from '@/platform/time';
import { useLoad, useSettled } from '../kit';

const TYPING_MS = 300;
const FRESH_MS = 120_000;

interface Known {
  answer: ExploreResultRecord;
  query: string;
  askedAt: number;
  /** In how many chats the user was: the answer says which they are in. */
  joined: number;
}

const fetchFound = async (query: string) =>
  completeExplore(await ask('GET /explore', { query: { brands: '1', q: query || undefined } }));

/** Whoever comes back to the tab finds what they left, unless it has aged. */
const isFresh = ({ query, askedAt, joined }: Known): boolean =>
  joined === useStore.getState().joinedChatCount &&
  (query !== '' || steadyNow() - askedAt < FRESH_MS);

/** What the server finds for the text, a moment after the last letter; what it recommends without one. */
export function useExplore() {
  const [text, setText] = useState('');
  const query = text.trim();
  const settled = useSettled(query, TYPING_MS);
  const known = useRef<Known>(undefined);

  const isTyping = query !== '' && query !== settled;
  const { loaded, reload } = useLoad(isTyping ? null : query, async () => {
    if (known.current?.query === query && isFresh(known.current)) return known.current.answer;
    const { joinedChatCount: joined } = useStore.getState();
    const askedAt = steadyNow();
    const answer = await fetchFound(query);
    known.current = { answer, query, askedAt, joined };
    return answer;
  });
  const forget = () => {
    known.current = undefined;
  };
  return {
    text,
    write: (next: string) => {
      forget();
      setText(next);
    },
    isSearch: text !== '',
    loaded,
    reload: () => {
      forget();
      reload();
    },
  };
}
