/*
 * Wraps the requests for the access settings. Loading, saving and deleting are single calls.
 * Creating a key or adding a source also describes how to recognise the new entry in a fresh load,
 * by its name or by its kind and details. If the answer is lost, the entry itself can then be
 * returned in its place, but without the secret that is sent only once.
 */
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { carryOut } from '@/lib/carry-out';
import { addition, sameText } from '@/lib/deeds';
import { once } from '@/lib/doubt';
import type {
  AccessFallback,
  AccessMode,
  AccessSettingsRecord,
  AccessSourceRecord,
  Done,
  NewSourceAnswer,
} from '@/lib/records';

export const loadAccess = (chatId: string): Promise<AccessSettingsRecord> =>
  ask('GET /chats/:id/access', { id: chatId });

/**
 * The body holds both settings, so a caller that changes one must pass the other along.
 */
export const saveAccess = (
  chatId: string,
  access: { mode: AccessMode; fallback: AccessFallback },
): Promise<Done> => carryOut('PUT /chats/:id/access', { id: chatId, body: access });

/** Returns the whole key, which the server sends only once. Undefined if that answer was lost. */
export async function createKey(chatId: string): Promise<string | undefined> {
  const answer = await once(
    'POST /chats/:id/api-keys',
    { id: chatId, body: { name: t('chat.access.key') } },
    addition(
      `key of ${chatId}`,
      async () => (await loadAccess(chatId)).keys,
      ({ name }, { body }) => sameText(name, body.name),
    ),
  );
  // A key found in the list after a lost answer has no `key` field, and that is what tells it from
  // the full answer.
  return 'key' in answer ? answer.key : undefined;
}

export const deleteKey = (chatId: string, key: string): Promise<Done> =>
  carryOut('DELETE /chats/:id/api-keys/:key', { id: chatId, key });

/**
 * Goes out unchanged as the request body. When `addSource` looks for its source in the list, 0
 * days and missing days count as equal; shops are compared by kind and days, lookups by kind and
 * address.
 */
export type NewSource =
  | { kind: 'shopify'; secret: string; product_ids: string; access_days: number }
  | { kind: 'lookup'; url: string };

/**
 * Returns the answer with the source's key, which is sent only once. If that was lost, returns the
 * source itself.
 */
export const addSource = (
  chatId: string,
  source: NewSource,
): Promise<NewSourceAnswer | AccessSourceRecord> =>
  once(
    'POST /chats/:id/sources',
    { id: chatId, body: source },
    addition(
      `source of ${chatId}`,
      async () => (await loadAccess(chatId)).sources,
      ({ kind, url, access_days }, { body }) =>
        kind === body.kind &&
        (kind === 'lookup'
          ? sameText(url, body.url)
          : (access_days ?? 0) === (body.access_days ?? 0)),
    ),
  );

export const deleteSource = (chatId: string, source: string): Promise<Done> =>
  carryOut('DELETE /chats/:id/sources/:source', { id: chatId, source });
