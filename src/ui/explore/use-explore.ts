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
  /** The number of the user's chats then. The answer says which chats they are in. */
  joined: number;
}

const fetchFound = async (query: string) =>
  completeExplore(await ask('GET /explore', { query: { brands: '1', q: query || undefined } }));

/** Whether the last answer can be shown again when the user returns to the tab. */
const isFresh = ({ query, askedAt, joined }: Known): boolean =>
  joined === useStore.getState().joinedChatCount &&
  (query !== '' || steadyNow() - askedAt < FRESH_MS);

/** Search results for the text, once typing pauses. Without a text, recommendations. */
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
