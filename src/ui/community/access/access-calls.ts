import { t } from '@/i18n';
import { path } from '@/lib/api';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type {
  AccessFallback,
  AccessMode,
  AccessSettingsRecord,
  Done,
  NewSourceAnswer,
} from '@/lib/records';

export async function loadAccess(chatId: string): Promise<AccessSettingsRecord> {
  const access = await ask<AccessSettingsRecord | null>('GET', path`/chats/${chatId}/access`);
  if (!access) throw badAnswer();
  return access;
}

export const saveAccess = (
  chatId: string,
  access: { mode: AccessMode; fallback: AccessFallback },
): Promise<Done> => ask('PUT', path`/chats/${chatId}/access`, access);

/** Gives the whole key, which the server tells once. */
export async function createKey(chatId: string): Promise<string> {
  const name = t('chat.access.key');
  const answer = await ask<{ key?: string } | null>('POST', path`/chats/${chatId}/api-keys`, {
    name,
  });
  if (!answer?.key) throw badAnswer();
  return answer.key;
}

export const deleteKey = (chatId: string, key: string): Promise<Done> =>
  ask('DELETE', path`/chats/${chatId}/api-keys/${key}`);

export type NewSource =
  | { kind: 'shopify'; secret: string; product_ids: string; access_days: number }
  | { kind: 'lookup'; url: string };

export const addSource = (chatId: string, source: NewSource) =>
  ask<NewSourceAnswer>('POST', path`/chats/${chatId}/sources`, source);

export const deleteSource = (chatId: string, source: string): Promise<Done> =>
  ask('DELETE', path`/chats/${chatId}/sources/${source}`);
