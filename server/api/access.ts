import { randomBytes } from 'node:crypto';
import type { AccessFallback, AccessSourceRecord, ApiKeyRecord } from '../../src/lib/records';
import { demandOwner, entered } from '../access';
import { maybe, one, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { type Chat, inWorld, type World } from '../world';
import { countSubscribers, subscriptionOf } from './paid';

const MOST_KEYS = 10;
const MOST_SOURCES = 5;

interface Access {
  fallback: AccessFallback;
  /** Without the full keys, which are returned only once. */
  keys: ApiKeyRecord[];
  sources: AccessSourceRecord[];
}

const accessesOf = inWorld(() => new Map<string, Access>());

function accessOf(world: World, chat: Chat): Access {
  const access = accessesOf(world).get(chat.id) ?? { fallback: 'deny', keys: [], sources: [] };
  accessesOf(world).set(chat.id, access);
  return access;
}

/** How the account can join: without a subscription, it may have to ask, or be refused. */
export function entranceFor(world: World, chat: Chat, account: string): 'open' | AccessFallback {
  if (chat.accessMode === 'open' || subscriptionOf(world, chat, account)) return 'open';
  return accessOf(world, chat).fallback;
}

function owned(world: World, id: string, me: string) {
  const { chat, member } = entered(world, id, me);
  demandOwner(member);
  return { chat, access: accessOf(world, chat) };
}

function demandIntegrations(world: World) {
  if (world.features.integrations_external !== true) refuse(403, 'feature_disabled');
}

const secret = (prefix: string) => `${prefix}${randomBytes(24).toString('hex')}`;

/** Whether the URL is public, and not in the server's own network. */
function isPublic(address: string): boolean {
  const url = URL.parse(address);
  return url?.protocol === 'https:' && /\.[a-z]{2,}$/.test(url.hostname);
}

/** Removes the entry with this id from the list. */
function drop(entries: { id: string }[], id: string) {
  const index = entries.findIndex((entry) => entry.id === id);
  if (index < 0) refuse(404, 'not_found');
  entries.splice(index, 1);
}

export const accessRoutes = [
  route('GET', '/chats/:id/access', {}, ({ world, me, at }) => {
    const { chat, access } = owned(world, at.id, me);
    return {
      mode: chat.accessMode,
      ...access,
      keys: access.keys.map((key) => ({ ...key, id: world.numberOf(key.id) })),
      subscribers: countSubscribers(world, chat),
      docs_url: `${new URL(world.api).origin}/developers`,
      community_id: chat.id,
    };
  }),

  route(
    'PUT',
    '/chats/:id/access',
    { body: { mode: one('open', 'subscribers'), fallback: one('request', 'deny') } },
    ({ world, me, at, body }) => {
      const { chat, access } = owned(world, at.id, me);
      chat.accessMode = body.mode;
      access.fallback = body.fallback;
      chatChanged(world, chat);
    },
  ),

  route(
    'POST',
    '/chats/:id/api-keys',
    { body: { name: text(1, 60) } },
    ({ world, me, at, body }) => {
      const { access } = owned(world, at.id, me);
      demandIntegrations(world);
      if (access.keys.length >= MOST_KEYS) refuse(400, 'too_many_keys');
      const key = secret('kv_');
      access.keys.push({ id: world.newId('ak_'), name: body.name, prefix: key.slice(0, 9) });
      return { key };
    },
  ),

  route('DELETE', '/chats/:id/api-keys/:key', {}, ({ world, me, at }) =>
    drop(owned(world, at.id, me).access.keys, world.numbered(at.key)),
  ),

  route(
    'POST',
    '/chats/:id/sources',
    {
      body: {
        kind: one('shopify', 'lookup'),
        secret: maybe(text(1, 500)),
        product_ids: maybe(text(0, 2000)),
        access_days: maybe(whole()),
        url: maybe(text(1, 2000)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, access } = owned(world, at.id, me);
      demandIntegrations(world);
      if (access.sources.length >= MOST_SOURCES) refuse(400, 'too_many_sources');
      const id = world.newId('src_');
      if (body.kind === 'lookup') {
        const url = body.url ?? refuse(400, 'bad_source');
        if (!isPublic(url)) refuse(400, 'bad_url');
        access.sources.push({ id, kind: 'lookup', name: new URL(url).hostname, url });
        return { signing_secret: secret('whsec_') };
      }
      if ((body.secret ?? '').length < 8) refuse(400, 'bad_secret');
      const hookUrl = `${world.api}/hooks/shopify/${chat.id}/${id}`;
      const { access_days = 0 } = body;
      access.sources.push({ id, kind: 'shopify', name: 'Shopify', access_days, hook_url: hookUrl });
      return { hook_url: hookUrl };
    },
  ),

  route('DELETE', '/chats/:id/sources/:source', {}, ({ world, me, at }) =>
    drop(owned(world, at.id, me).access.sources, at.source),
  ),
];
