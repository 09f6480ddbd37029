import type { FeatureMapRecord, MeAnswer, SyncAnswer } from '../../src/lib/records';
import { entered } from '../access';
import { flag, list, maybe, one, orNull, record, text, whole } from '../checks';
import { caller, mistake, refuse, route } from '../router';
import { brandRecord, chatFor, isStaff, meRecord } from '../views';
import { type Account, addChat, newMember, type World } from '../world';
import { endSession } from './auth';

const switches = (world: World): FeatureMapRecord => ({
  features: world.features,
  device_controls: world.deviceControls,
  has_earnings: false,
});

const USERNAME = /^[a-z][a-z0-9_]{4,31}$/;
const isTaken = (world: World, username: string, by: string) =>
  [...world.accounts.values()].some((other) => other.username === username && other.id !== by);

const CLOCK = /^([01]\d|2[0-3]):[0-5]\d$/;

function mentionPrefs(world: World, { mentions }: Account) {
  const named = (ids: string[]) =>
    ids.map((id) => ({ username: world.accounts.get(id)?.username ?? '' }));
  return { ...mentions, allow: named(mentions.allow), blocked: named(mentions.blocked) };
}

/** A kind of notice that only the team of a chat gets. */
const TEAM_KINDS = ['support', 'requests', 'reports'];
const MUTE_KINDS = [
  'messages',
  'staff',
  'mentions',
  'replies',
  'support',
  'private',
  'requests',
  'reports',
  'other',
] as const;

/** The account's own chat with itself; made when it is first asked for. */
export function savedChat(world: World, me: string) {
  const id = `sv_${me}`;
  const found = world.chats.get(id);
  if (found) return found;
  const chat = addChat(world, {
    id,
    kind: 'saved',
    title: 'الرسائل المحفوظة',
    visibility: 'private',
  });
  chat.createdBy = me;
  chat.members.set(me, newMember(me, 'owner', world.now()));
  return chat;
}

export function deleteAccount(world: World, me: string) {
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
      ...switches(call.world),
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
      return { user: meRecord(world, account) };
    },
  ),

  route('DELETE', '/me', {}, ({ world, me }) => {
    deleteAccount(world, me);
    return {};
  }),

  route('PUT', '/me/privacy', { body: { discoverable: flag } }, (call) => {
    caller(call).discoverable = call.body.discoverable;
    return {};
  }),

  route('GET', '/username-check', { query: { u: text(1, 200) } }, ({ world, me, query }) => {
    if (!USERNAME.test(query.u)) return { ok: false, reason: 'bad_username' };
    return isTaken(world, query.u, me) ? { ok: false, reason: 'username_taken' } : { ok: true };
  }),

  route('POST', '/me/push', { body: { token: text(1, 500), platform: one('android') } }, (call) => {
    const { headers } = call.request;
    const lang = String(headers['x-lang']);
    caller(call).push = { ...call.body, lang, cap: String(headers['x-app-cap']) };
    return {};
  }),

  route('GET', '/sync', {}, (call): SyncAnswer => {
    const { world, me } = call;
    const chats = [...world.chats.values()].filter((chat) => chat.members.has(me));
    const academies = new Set(chats.map((chat) => chat.academy));
    return {
      chats: chats.map((chat) => chatFor(world, chat, me)),
      academies: Object.fromEntries([...world.academies].filter(([id]) => academies.has(id))),
      ...switches(world),
    };
  }),

  route('POST', '/saved', {}, ({ world, me }) => ({
    chat: chatFor(world, savedChat(world, me), me),
  })),

  route('GET', '/pricing', {}, ({ world }) => ({ pricing: world.pricing })),

  route('GET', '/chats/:id', {}, ({ world, me, at }) => {
    const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
    const isMember = chat.members.has(me);
    if (!isMember && (chat.support || chat.kind === 'saved' || chat.kind === 'dm'))
      refuse(403, 'not_member');
    if (!isMember && chat.visibility === 'private') refuse(403, 'private');
    const academy = chat.academy === null ? undefined : world.academies.get(chat.academy);
    return {
      chat: chatFor(world, chat, me),
      ...(academy && { academy: { name: academy.name, handle: academy.handle } }),
      banned: chat.banned.has(me),
      ...(chat.joinRequests.has(me) && { request_status: 'pending' }),
    };
  }),

  route(
    'PATCH',
    '/chats/:id/me',
    {
      body: {
        muted: maybe(flag),
        mute_mode: maybe(one('all', 'custom')),
        mute_until: maybe(orNull(whole(1))),
        mute_keep: maybe(list(one(...MUTE_KINDS), 0, 9)),
        notify_only: maybe(orNull(list(text(3, 40), 1, 50))),
        pinned: maybe(flag),
        anonymous: maybe(flag),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      if (Object.keys(body).length === 0) mistake('nothing to change');
      const details = body.mute_mode ?? body.mute_until ?? body.mute_keep;
      if (details !== undefined && details !== null && !body.muted)
        mistake('a mute detail without "muted": true');
      const until = body.mute_until ?? null;
      if (until !== null && (until <= world.now() || until > world.now() + 31_536_000_000))
        refuse(400, 'bad_mute_until');
      if (!isStaff(member) && body.mute_keep?.some((kind) => TEAM_KINDS.includes(kind)))
        refuse(400, 'bad_mute_keep');
      if (body.muted !== undefined) {
        member.muted = body.muted;
        member.mute = {
          mode: body.muted ? (body.mute_mode ?? 'legacy') : 'legacy',
          until: body.muted ? until : null,
          keep: body.muted ? (body.mute_keep ?? []) : [],
        };
        if (body.muted) member.notifyOnly = null;
      }
      if (body.notify_only !== undefined) {
        member.notifyOnly = body.notify_only;
        member.muted = false;
        member.mute = { mode: 'legacy', until: null, keep: [] };
      }
      if (body.pinned !== undefined) member.pinned = body.pinned;
      if (body.anonymous !== undefined) member.anonymous = body.anonymous;
      return { chat: chatFor(world, chat, me) };
    },
  ),

  route('GET', '/me/mentions', {}, (call) => ({ prefs: mentionPrefs(call.world, caller(call)) })),

  route(
    'PUT',
    '/me/mentions',
    {
      body: {
        mode: one('all', 'except', 'none'),
        allow: list(text(0, 64)),
        blocked: list(text(0, 64)),
        quiet: list(
          record({ days: list(whole(0, 6), 1, 7), from: text(5, 5, CLOCK), to: text(5, 5, CLOCK) }),
        ),
        tz: whole(-840, 840),
      },
    },
    (call) => {
      const account = caller(call);
      const { mode, quiet, allow, blocked } = call.body;
      const known = (names: string[]) =>
        [...call.world.accounts.values()]
          .filter(({ username }) => names.some((name) => name.toLowerCase() === username))
          .map(({ id }) => id);
      account.mentions = { mode, quiet, allow: known(allow), blocked: known(blocked) };
      return { prefs: mentionPrefs(call.world, account) };
    },
  ),

  route('GET', '/blocks', {}, (call) => ({
    users: [...caller(call).blocked].map((id) => {
      const { name, username, avatar } = call.world.accounts.get(id)!;
      return { id, name, username, avatar: call.world.picture(avatar) };
    }),
  })),

  route('POST', '/blocks', { body: { user_id: text(3, 40) } }, (call) => {
    if (!call.world.accounts.has(call.body.user_id)) refuse(404, 'user_not_found');
    caller(call).blocked.add(call.body.user_id);
    return {};
  }),

  route('DELETE', '/blocks/:id', {}, (call) => {
    caller(call).blocked.delete(call.at.id);
    return {};
  }),

  route('GET', '/users/:id', {}, (call) => {
    const { world, me, at } = call;
    const account = world.accounts.get(at.id);
    if (!account || account.deleted) return refuse(404, 'user_not_found');
    const { id, name, username, avatar, bio } = account;
    return {
      user: { id, name, username, avatar: world.picture(avatar), bio },
      shared: [...world.chats.values()]
        .filter((c) => c.kind !== 'dm' && !c.support && c.members.has(me) && c.members.has(id))
        .map((c) => ({
          id: c.id,
          title: c.title,
          avatar: world.picture(c.avatar),
          member_count: c.members.size + c.furtherMembers,
          format: c.format,
        })),
      blocked: caller(call).blocked.has(id),
    };
  }),

  route('GET', '/me/brands', {}, ({ world, me }) => ({
    brands: [...world.brands.values()]
      .filter((brand) => brand.managers.includes(me))
      .map((brand) => brandRecord(world, brand)),
  })),
];
