import { t } from '@/i18n';
import { path } from '@/lib/api';
import { ask } from '@/lib/ask';
import type {
  AccessFallback,
  AccessMode,
  AccessSettingsRecord,
  Done,
  NewSourceAnswer,
} from '@/lib/records';

export const loadAccess = (chatId: string) =>
  ask<AccessSettingsRecord>('GET', path`/chats/${chatId}/access`);

export const saveAccess = (
  chatId: string,
  access: { mode: AccessMode; fallback: AccessFallback },
): Promise<Done> => ask('PUT', path`/chats/${chatId}/access`, access);

export const createKey = (chatId: string) =>
  ask<{ key: string }>('POST', path`/chats/${chatId}/api-keys`, { name: t('chat.access.key') });

export const deleteKey = (chatId: string, key: string): Promise<Done> =>
  ask('DELETE', path`/chats/${chatId}/api-keys/${key}`);

export type NewSource =
  | { kind: 'shopify'; secret: string; product_ids: string; access_days: number }
  | { kind: 'lookup'; url: string };

export const addSource = (chatId: string, source: NewSource) =>
  ask<NewSourceAnswer>('POST', path`/chats/${chatId}/sources`, source);

export const deleteSource = (chatId: string, source: string): Promise<Done> =>
  ask('DELETE', path`/chats/${chatId}/sources/${source}`);
