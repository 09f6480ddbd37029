import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import type { AccessFallback, AccessMode, AccessSettingsRecord, Done } from '@/lib/records';

export const loadAccess = (chatId: string): Promise<AccessSettingsRecord> =>
  ask('GET /chats/:id/access', { id: chatId });

export const saveAccess = (
  chatId: string,
  access: { mode: AccessMode; fallback: AccessFallback },
): Promise<Done> => ask('PUT /chats/:id/access', { id: chatId, body: access });

/** Gives the whole key, which the server tells once. */
export async function createKey(chatId: string): Promise<string> {
  const name = t('chat.access.key');
  const answer = await ask('POST /chats/:id/api-keys', { id: chatId, body: { name } });
  return answer.key;
}

export const deleteKey = (chatId: string, key: string): Promise<Done> =>
  ask('DELETE /chats/:id/api-keys/:key', { id: chatId, key });

export type NewSource =
  | { kind: 'shopify'; secret: string; product_ids: string; access_days: number }
  | { kind: 'lookup'; url: string };

export const addSource = (chatId: string, source: NewSource) =>
  ask('POST /chats/:id/sources', { id: chatId, body: source });

export const deleteSource = (chatId: string, source: string): Promise<Done> =>
  ask('DELETE /chats/:id/sources/:source', { id: chatId, source });
