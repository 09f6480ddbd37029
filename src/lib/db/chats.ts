import { isProtectedChat } from '../private-messages';
import type { AcademyReference, ChatRecord, OutboxEntryRecord } from '../records';
import { completeChats } from '../records/complete';
import { parseRows, queueWrite, readRows } from './database';
import { outboxReader, ownUnsent, UNSENT, unsentIn } from './outbox';
import { kvGet } from './settings';

export interface StoredChats {
  chats: ChatRecord[];
  academies: Record<string, AcademyReference>;
}

/** All rows as one JSON text: parsing one value takes half the time of a thousand. */
const ALL = `
SELECT (SELECT group_concat(data) FROM chats) AS chats,
  (SELECT group_concat(data) FROM (${UNSENT})) AS unsent`;

type Rows = [chats: ChatRecord[], unsent: OutboxEntryRecord[]];

async function readAll(): Promise<Rows> {
  const [all] = await readRows<Record<'chats' | 'unsent', string | null>>(ALL);
  try {
    return JSON.parse(`[[${all?.chats ?? ''}],[${all?.unsent ?? ''}]]`) as Rows;
  } catch {
    // Reads row by row, so that only damaged rows are missing.
    return [parseRows(await readRows('SELECT data FROM chats')), parseRows(await readRows(UNSENT))];
  }
}

async function readChats(): Promise<StoredChats> {
  const receiveOutbox = outboxReader();
  const [chats, unsent] = await readAll();
  receiveOutbox(await ownUnsent(unsentIn(unsent)));
  return { chats: completeChats(chats), academies: kvGet('academies') ?? {} };
}

let ahead: Promise<StoredChats> | undefined;

/** Reads the chats during start-up, before any code asks for them. */
export function readChatsAhead(): void {
  ahead = readChats();
  ahead.catch(() => undefined); // `loadChats` reports it
}

/** The stored chat list. Also fills the outbox in memory; nothing else does. */
export function loadChats(): Promise<StoredChats> {
  const reading = ahead ?? readChats();
  ahead = undefined;
  return reading;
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
