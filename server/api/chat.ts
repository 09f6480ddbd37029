/*
 * Serves the caller's chat list and single chats, edits and deletes chats, and keeps each member's
 * own settings for a chat. Edits, deletion and settings take the chat or member from entered() and
 * finish their checks before the first write, so a refused request changes nothing. This relies on
 * refuse() and mistake() not returning. The chats themselves live in the world's maps, and
 * handlers change those objects in place.
 */
import type { SyncAnswer } from '../../src/lib/records';
import { demand, demandOwner, entered, isTeam } from '../access';
import { flag, list, maybe, one, orNull, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { mistake, refuse, route } from '../router';
import { chatFor } from '../views';
import { addChat, newMember, type World } from '../world';
import { switches } from './account';
import { leave } from './member';

/** Kinds of notices that only a chat's team gets. */
const TEAM_KINDS = ['support', 'requests', 'reports'];
/**
 * Nine kinds, which is also the most that mute_keep accepts below. With a tenth kind, that bound
 * has to grow too, or a member can't keep them all.
 */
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

/** The platform's own community. Its owner can't delete it or hand it over. */
export const OFFICIAL_CHAT = 'c_kelvor';

/** The account's chat with itself, created on first use. */
export function savedChat(world: World, me: string) {
  // The id is derived from the account, so an account has at most one such chat, and a second call
  // finds the first one.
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
  // The account has to be among the members: the sync route lists only chats that have the caller
  // as a member.
  chat.members.set(me, newMember(me, 'owner', world.now()));
  return chat;
}

export const chatRoutes = [
  route('GET', '/sync', {}, (call): SyncAnswer => {
    const { world, me } = call;
    const chats = [...world.chats.values()].filter((chat) => chat.members.has(me));
    // A chat without an academy puts null into this set, which does no harm because it matches no
    // academy's id.
    const theirs = new Set(chats.map((chat) => chat.academy));
    const academies = [...world.academies.values()].filter(({ id }) => theirs.has(id));
    return {
      chats: chats.map((chat) => chatFor(world, chat, me)),
      academies: Object.fromEntries(
        academies.map(({ id, name, handle }) => [id, { name, handle }]),
      ),
      ...switches(world, me),
    };
  }),

  route('POST', '/saved', {}, ({ world, me }) => ({
    chat: chatFor(world, savedChat(world, me), me),
  })),

  route('GET', '/chats/:id', {}, ({ world, me, at }) => {
    const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
    const isMember = chat.members.has(me);
    // This comes before the test for private chats because a saved chat is private as well, and a
    // stranger should get not_member for it. Chats that are public or take requests pass both
    // tests, so a stranger can see them along with a pending request or a ban.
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
    '/chats/:id',
    {
      body: {
        title: maybe(text(0, 200)),
        about: maybe(text(0, 2000)),
        visibility: maybe(one('public', 'request', 'private')),
        avatar_key: maybe(text(1, 200)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demand(member, 'edit_info');
      // A chat with a parent may have a title of one character, others need two. Spaces at the
      // ends don't count: " a " has length 1.
      const shortest = chat.parent === null ? 2 : 1;
      if (body.title !== undefined && body.title.trim().length < shortest) refuse(400, 'bad_title');
      chat.title = body.title?.trim() ?? chat.title;
      // Only a missing field keeps the old value. An empty text is not missing, so it clears the
      // description.
      chat.about = body.about ?? chat.about;
      chat.visibility = body.visibility ?? chat.visibility;
      chat.avatar = body.avatar_key ?? chat.avatar;
      chatChanged(world, chat);
    },
  ),

  route('DELETE', '/chats/:id', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    if (chat.id === OFFICIAL_CHAT) refuse(403, 'forbidden');
    // Members leave while the chat is still in the world, and the chat is deleted last. A Map's
    // iterator copes with entries that are removed during the loop.
    for (const account of chat.members.keys()) leave(world, chat, account);
    world.chats.delete(chat.id);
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
      const { member } = entered(world, at.id, me);
      if (Object.keys(body).length === 0) mistake('nothing to change');
      // Takes the first detail that is neither missing nor null. A mute_until of null means no end
      // and so doesn't count as a detail, but an empty mute_keep does.
      const details = body.mute_mode ?? body.mute_until ?? body.mute_keep;
      if (details !== undefined && details !== null && !body.muted)
        mistake('a mute detail without "muted": true');
      const until = body.mute_until ?? null;
      // The end must lie after the present moment, by at most 31 536 000 000 in the units of
      // world.now(). An end equal to now is refused.
      if (until !== null && (until <= world.now() || until > world.now() + 31_536_000_000))
        refuse(400, 'bad_mute_until');
      if (!isTeam(member) && body.mute_keep?.some((kind) => TEAM_KINDS.includes(kind)))
        refuse(400, 'bad_mute_keep');
      // Muting and notify_only exclude each other, so each block resets what the other sets. The
      // block for notify_only runs second and has the last word when a request holds both; even a
      // null list there ends the mute.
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
    },
  ),
];
