import type { FeatureMapRecord, MeAnswer, MeRecord } from '../../src/lib/records';
import { flag, maybe, one, orNull, text } from '../checks';
import { caller, mistake, refuse, route } from '../router';
import type { Account, World } from '../world';
import { hasEarnings } from './earnings';
import { endSession } from './sign-in';

const meRecord = (world: World, account: Account): MeRecord => ({
  id: account.id,
  name: account.name,
  username: account.username,
  email: account.email,
  avatar: world.picture(account.avatar),
  bio: account.bio,
  platform_admin: account.platformAdmin,
  discoverable: account.discoverable,
});

export const switches = (world: World, account: string): FeatureMapRecord => ({
  features: world.features,
  device_controls: world.deviceControls,
  has_earnings: hasEarnings(world, account),
});

const USERNAME = /^[a-z][a-z0-9_]{4,31}$/;
const isTaken = (world: World, username: string, by: string) =>
  [...world.accounts.values()].some((other) => other.username === username && other.id !== by);

function deleteAccount(world: World, me: string) {
  const account = world.accounts.get(me)!;
  account.deleted = true;
  account.email = '';
  account.username = '';
  account.avatar = null;
  for (const chat of world.chats.values()) chat.members.delete(me);
  for (const session of world.sessions.values())
    if (session.account === me) endSession(world, session, 'unauthorized', 'deleted');
}

export const accountRoutes = [
  route('GET', '/me', {}, (call): MeAnswer => {
    const account = caller(call);
    return {
      user: meRecord(call.world, account),
      academies: account.academies,
      ...switches(call.world, account.id),
    };
  }),

  route(
    'PATCH',
    '/me',
    {
      body: {
        name: maybe(text()),
        username: maybe(text()),
        bio: maybe(text(0, 160)),
        avatar_key: maybe(orNull(text(1, 200))),
      },
    },
    (call) => {
      const { world, body } = call;
      const account = caller(call);
      if (Object.keys(body).length === 0) mistake('nothing to change');
      const name = body.name?.trim();
      if (name !== undefined && (name.length < 2 || name.length > 40)) refuse(400, 'bad_name');
      if (body.username !== undefined && body.username !== account.username) {
        if (account.username !== '') refuse(403, 'username_locked');
        if (!USERNAME.test(body.username)) refuse(400, 'bad_username');
        if (isTaken(world, body.username, account.id)) refuse(409, 'username_taken');
        account.username = body.username;
      }
      if (name !== undefined) account.name = name;
      if (body.bio !== undefined) account.bio = body.bio.trim();
      if (body.avatar_key !== undefined) {
        if (body.avatar_key !== null && !world.files.has(body.avatar_key))
          refuse(410, 'media_gone');
        account.avatar = body.avatar_key;
      }
    },
  ),

  route('DELETE', '/me', {}, ({ world, me }) => {
    deleteAccount(world, me);
  }),

  route('PUT', '/me/privacy', { body: { discoverable: flag } }, (call) => {
    caller(call).discoverable = call.body.discoverable;
  }),

  route('GET', '/username-check', { query: { u: text(1, 200) } }, ({ world, me, query }) => {
    if (!USERNAME.test(query.u)) return { ok: false, reason: 'bad_username' };
    return isTaken(world, query.u, me) ? { ok: false, reason: 'username_taken' } : { ok: true };
  }),

  route(
    'POST',
    '/me/push',
    { body: { token: text(1, 500), platform: one('android', 'ios') } },
    (call) => {
      const { headers } = call.request;
      const lang = String(headers['x-lang']);
      caller(call).push = { ...call.body, lang, cap: String(headers['x-app-cap']) };
    },
  ),

  route('GET', '/pricing', {}, ({ world }) => {
    const { storage_free_gb, chat_video_max_gb, storage_gb_month_usd, ...rest } = world.pricing;
    const { viewers_free, viewer_usd, overdraft_usd, file_ttl_days } = rest;
    const storage = { storage_free_gb, chat_video_max_gb, storage_gb_month_usd };
    return { pricing: { ...storage, viewers_free, viewer_usd, overdraft_usd, file_ttl_days } };
  }),

  // The store build asks without signing in and without the headers of the other calls.
  route('GET', '/app/store-update', { open: true, plain: true }, ({ world }) => ({
    android: world.storeUpdate,
  })),
];
