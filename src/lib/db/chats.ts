import { isProtectedChat } from '../private-messages';
import type { AcademyRecord, ChatRecord, OutboxEntryRecord } from '../records';
import { parseRows, prepareStorage, queueWrite } from './database';
import { outboxReader } from './outbox';
import { kvGet } from './settings';

export interface StoredChats {
  chats: ChatRecord[];
  academies: Record<string, AcademyRecord>;
}

/** The stored chat list. Also fills the outbox in memory, and is the only one that does. */
export async function loadChats(): Promise<StoredChats> {
  const receiveOutbox = outboxReader();
  const database = await prepareStorage();
  const [chats, entries] = await Promise.all([
    database.getAllAsync<{ data: string }>('SELECT data FROM chats'),
    database.getAllAsync<{ data: string }>('SELECT data FROM outbox ORDER BY created_at, rowid'),
  ]);
  receiveOutbox(parseRows<OutboxEntryRecord>(entries));
  return { chats: parseRows<ChatRecord>(chats), academies: kvGet('academies') ?? {} };
}

const writeKey = (id: string) => `chat:${id}`;

/** Previews of protected chats are shown, but never stored. */
export function saveChat(chat: ChatRecord): void {
  const stored = isProtectedChat(chat, chat.id)
    ? { ...chat, last_text: '', last_sender: '' }
    : chat;
  queueWrite(writeKey(chat.id), {
    sql: 'INSERT INTO chats (id, data) VALUES (?, ?) ON CONFLICT(id) DO UPDATE SET data = excluded.data',
    params: [chat.id, JSON.stringify(stored)],
  });
}

export function saveChatChanges(
  changed: readonly ChatRecord[],
  removed: readonly string[] = [],
): void {
  changed.forEach(saveChat);
  for (const id of removed) {
    queueWrite(writeKey(id), { sql: 'DELETE FROM chats WHERE id = ?', params: [id] });
  }
}
