/*
 * Serves user profiles, the caller's block list and the caller's mention preferences. Blocks and
 * preferences live on the caller's account. Preferences are stored as account ids but sent and
 * received as usernames, with a translation in each direction.
 */
import { list, one, record, text, whole } from '../checks';
import { caller, refuse, route } from '../router';
import { memberCount, userRecord } from '../views';
import type { Account, World } from '../world';

/**
 * Accepts 00:00 to 23:59 with two-digit hours, so 7:30 and 24:00 are refused.
 */
const CLOCK = /^([01]\d|2[0-3]):[0-5]\d$/;

/**
 * Ids become usernames again on the way out. An id without an account yields an empty name instead
 * of failing.
 */
function mentionPrefs(world: World, { mentions }: Account) {
  const named = (ids: string[]) =>
    ids.map((id) => ({ username: world.accounts.get(id)?.username ?? '' }));
  return { ...mentions, allow: named(mentions.allow), blocked: named(mentions.blocked) };
}

export const userRoutes = [
  route('GET', '/users/:id', {}, (call) => {
    const { world, me, at } = call;
    const account = world.accounts.get(at.id);
    // A deleted account gives the same answer as one that never existed.
    if (!account || account.deleted) return refuse(404, 'user_not_found');
    const { id, bio } = account;
    // Shared chats are those both people belong to, leaving out direct and support chats. The
    // blocked field tells whether the caller blocks this user, not the reverse.
    return {
      user: { ...userRecord(world, account), bio },
      shared: [...world.chats.values()]
        .filter((c) => c.kind !== 'dm' && !c.support && c.members.has(me) && c.members.has(id))
        .map((c) => ({
          id: c.id,
          title: c.title,
          avatar: world.picture(c.avatar),
          member_count: memberCount(c),
          format: c.format,
        })),
      blocked: caller(call).blocked.has(id),
    };
  }),

  route('GET', '/blocks', {}, (call) => {
    const { world } = call;
    const blocked = [...caller(call).blocked];
    return { users: blocked.map((id) => userRecord(world, world.accounts.get(id)!)) };
  }),

  route('POST', '/blocks', { body: { user_id: text(3, 40) } }, (call) => {
    // The block list looks up an account for each id without a fallback, so unknown ids mustn't
    // get in.
    if (!call.world.accounts.has(call.body.user_id)) refuse(404, 'user_not_found');
    caller(call).blocked.add(call.body.user_id);
  }),

  route('DELETE', '/blocks/:id', {}, (call) => {
    caller(call).blocked.delete(call.at.id);
  }),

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
      // Typed names are lowered before comparing, unknown ones are dropped, and the ids follow the
      // order of the accounts: 'Ann', 'ann' and an unknown name give one id.
      const known = (names: string[]) =>
        [...call.world.accounts.values()]
          .filter(({ username }) => names.some((name) => name.toLowerCase() === username))
          .map(({ id }) => id);
      account.mentions = { mode, quiet, allow: known(allow), blocked: known(blocked) };
      // Built from what was stored, so the client sees which names were recognised.
      return { prefs: mentionPrefs(call.world, account) };
    },
  ),
];
