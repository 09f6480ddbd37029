import { useState } from 'react';
import { ask } from '@/lib/ask';
import type { MessageRecord } from '@/lib/records';
import { completeMessages } from '@/lib/records/complete';
import { type Loaded, useLoad, useSettled } from '../../kit';

const PAUSE_MS = 300;
const SHORTEST = 2;

async function findMessages(chatId: string, query: string): Promise<MessageRecord[]> {
  const { messages } = await ask('GET /chats/:id/search', { id: chatId, query: { q: query } });
  return completeMessages(messages);
}

export interface MessageSearch {
  text: string;
  setText: (text: string) => void;
  /** Results for the current text; null while it is too short. */
  found: Loaded<readonly MessageRecord[]> | null;
  retry: () => void;
}

/** Searches a chat's whole history. Text and results are kept for the next opening. */
export function useMessageSearch(chatId: string, isOpen: boolean): MessageSearch {
  const [text, setText] = useState('');
  const query = text.trim();
  const asked = useSettled(query, PAUSE_MS);

  const isLongEnough = query.length >= SHORTEST;
  const isAsked = isOpen && isLongEnough && query === asked;
  const { loaded, reload } = useLoad(isAsked ? query : null, () => findMessages(chatId, query));
  return { text, setText, found: isLongEnough ? loaded : null, retry: reload };
}
