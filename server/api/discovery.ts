/*
 * Lets people find communities, create and edit them, and join them by invite. Searches read
 * straight from the world's maps and return listedChat records, which suit readers who are not
 * members. Changes first go through entered for the caller's membership and then demand a right or
 * ownership. An invite's state is not stored but worked out by inviteState from its revocation,
 * expiry and uses, so the lists, the preview and the redeeming of an invite agree. Redeeming
 * either lets the caller in or leaves a join request.
 */
import type { InviteRecord, InviteState, ListedChatRecord } from '../../src/lib/records';
import { demand, demandOwner, entered } from '../access';
import { flag, list, maybe, one, orNull, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { brandOf, brandRecord, chatFor } from '../views';
import { addChat, type Chat, type InviteLink, newMember, type World } from '../world';
import { enter, leave } from './people';

/**
 * 4 to 32 characters, starting with a letter: 'abc' is too short, 'abcd' fits. Capitals are not
 * allowed, which lets handleTaken and the lookup by handle compare exactly.
 */
const HANDLE = /^[a-z][a-z0-9_]{3,31}$/;
/**
 * Looks through chats of all kinds and visibilities, so a private chat's handle is taken too.
 */
const handleTaken = (world: World, handle: string) =>
  [...world.chats.values()].some((chat) => chat.handle === handle);
/**
 * Adds members who are counted but have no entry of their own: 3 entries and 120 further members
 * make 123.
 */
const memberCount = (chat: Chat) => chat.members.size + chat.furtherMembers;

function listedChat(world: World, chat: Chat, me: string): ListedChatRecord {
  const { id, title, about, handle, format, visibility } = chat;
  return {
    id,
    title,
    about,
    handle,
    format,
    visibility,
    kind: chat.kind,
    official: chat.official,
    avatar: world.picture(chat.avatar),
    member_count: memberCount(chat),
    brand: brandOf(world, chat),
    joined: chat.members.has(me),
  };
}

/**
 * The order decides which reason is reported: a revoked link that is also expired counts as
 * 'revoked'. A limit of null means none. The bounds are inclusive, so a link is expired at the
 * exact time and full with 1 use of 1.
 */
const inviteState = (world: World, invite: InviteLink): InviteState => {
  if (invite.revoked) return 'revoked';
  if (invite.expiresAt !== null && invite.expiresAt <= world.now()) return 'expired';
  return invite.maxUses !== null && invite.uses >= invite.maxUses ? 'full' : 'active';
};

/**
 * The token doubles as the id. The URL keeps just the origin of world.api, without its path. Of an
 * invite bound to an email, the record tells that it is bound but not to which address.
 */
const inviteRecord = (world: World, invite: InviteLink): InviteRecord => ({
  id: invite.token,
  label: invite.label,
  url: `${new URL(world.api).origin}/i/${invite.token}`,
  state: inviteState(world, invite),
  uses: invite.uses,
  max_uses: invite.maxUses,
  expires_at: invite.expiresAt,
  needs_approval: invite.needsApproval,
  email_locked: invite.email !== null,
});

export const discoveryRoutes = [
  route(
    'GET',
    '/explore',
    { query: { brands: maybe(one('1')), q: maybe(text(0, 200)) } },
    ({ world, me, query }) => {
      const wanted = (query.q ?? '').trim().replace(/^@/, '').toLowerCase();
      // An empty search fits whatever has at least one name, since each string includes ''. Null
      // names never fit.
      const fits = (...names: (string | null | undefined)[]) =>
        names.some((name) => name?.toLowerCase().includes(wanted));
      // Private communities and chats of other kinds are left out here, and so from `featured` as
      // well.
      const open = [...world.chats.values()].filter(
        (chat) =>
          chat.kind === 'community' &&
          chat.visibility !== 'private' &&
          fits(chat.title, chat.handle, chat.about),
      );
      const chats = open.map((chat) => listedChat(world, chat, me));
      // Two parts depend on the length of the search: `featured` is filled only without one, and
      // `users` needs two characters, so that an empty search does not list the accounts.
      return {
        brands: [...world.brands.values()]
          .filter((brand) => fits(brand.name, brand.handle))
          .map((brand) => {
            // Counts the brand's chats whether or not they fit the search or are private, so the
            // numbers can exceed what `chats` shows.
            const theirs = [...world.chats.values()].filter((chat) => chat.brand === brand.id);
            const members = theirs.reduce((sum, chat) => sum + memberCount(chat), 0);
            const { about } = brand;
            return { ...brandRecord(world, brand), about, groups: theirs.length, members };
          }),
        featured: wanted === '' ? chats.filter((chat) => chat.official || chat.brand) : [],
        chats,
        academies: [...world.academies]
          .filter(([, academy]) => fits(academy.name))
          .map(([id, { name, handle }]) => ({
            id,
            name,
            handle,
            avatar: null,
            verified: true,
            courses: [...world.chats.values()].filter((chat) => chat.academy === id).length,
          })),
        users:
          wanted.length < 2
            ? []
            : [...world.accounts.values()]
                .filter((a) => a.discoverable && !a.deleted && fits(a.name, a.username))
                .map(({ id, name, username, avatar }) => ({
                  id,
                  name,
                  username,
                  avatar: world.picture(avatar),
                })),
      };
    },
  ),

  route(
    'GET',
    '/resolve',
    { query: { kind: one('c', 'u'), ref: text(1, 64) } },
    ({ world, query }) => {
      const ref = query.ref.toLowerCase();
      // An id must match exactly as given, while a handle or username is compared in lower case.
      // Both kinds share one error code when nothing is found.
      const found =
        query.kind === 'c'
          ? [...world.chats.values()].find(({ id, handle }) => id === query.ref || handle === ref)
          : [...world.accounts.values()].find((a) => a.id === query.ref || a.username === ref);
      return found ? { id: found.id } : refuse(404, 'chat_not_found');
    },
  ),

  route('GET', '/communities/handle-check', { query: { h: text(1, 64) } }, ({ world, query }) => {
    // The form is tested before the lookup and nothing is lowered here, so 'Chess' is a bad handle
    // rather than a taken one.
    if (!HANDLE.test(query.h)) return { ok: false, reason: 'bad_handle' };
    return handleTaken(world, query.h) ? { ok: false, reason: 'handle_taken' } : { ok: true };
  }),

  route(
    'POST',
    '/communities',
    {
      body: {
        id: text(36, 36),
        title: text(0, 200),
        about: text(0, 2000),
        handle: maybe(text(0, 64)),
        format: one('group', 'channel'),
        visibility: one('public', 'request', 'private'),
        signals: flag,
        brand_id: maybe(text(1, 64)),
      },
    },
    ({ world, me, body }) => {
      // The client picks the id, so a repeated call finds the chat from the first one and returns
      // it instead of making a second. This comes before the checks, as the chat's own handle
      // would now count as taken.
      const id = `c_${body.id.replaceAll('-', '')}`;
      const made = world.chats.get(id);
      if (made) return { chat: chatFor(world, made, me) };
      const { handle = null, title } = body;
      // Spaces at the ends do not count: ' a ' has one character and is refused.
      if (title.trim().length < 2) refuse(400, 'bad_title');
      // Just public communities need a handle; 'request' and 'private' ones may go without.
      if (handle === null && body.visibility === 'public') refuse(400, 'handle_required');
      if (handle !== null && !HANDLE.test(handle)) refuse(400, 'bad_handle');
      if (handle !== null && handleTaken(world, handle)) refuse(409, 'handle_taken');
      const chat = addChat(world, {
        id,
        handle,
        title: title.trim(),
        about: body.about,
        kind: 'community',
        format: body.format,
        visibility: body.visibility,
        signals: body.signals,
        brand: body.brand_id ?? null,
        createdBy: me,
      });
      // Must precede chatFor, which builds the answer for the caller, who is to appear as the
      // owner.
      chat.members.set(me, newMember(me, 'owner', world.now()));
      return { chat: chatFor(world, chat, me) };
    },
  ),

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
      // Checked before the first assignment, so a refused call leaves the chat unchanged.
      if (body.title !== undefined && body.title.trim().length < 2) refuse(400, 'bad_title');
      chat.title = body.title?.trim() ?? chat.title;
      // A field that is left out keeps its value, but '' is not left out and clears the text.
      chat.about = body.about ?? chat.about;
      chat.visibility = body.visibility ?? chat.visibility;
      chat.avatar = body.avatar_key ?? chat.avatar;
      chatChanged(world, chat);
      return { chat: chatFor(world, chat, me) };
    },
  ),

  route('DELETE', '/chats/:id', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandOwner(member);
    // Members, the owner included, leave while the chat is still in world.chats. A Map's iterator
    // copes with entries being deleted during the loop.
    for (const account of chat.members.keys()) leave(world, chat, account);
    world.chats.delete(chat.id);
    return {};
  }),

  route('GET', '/chats/:id/join-form', {}, ({ world, at }) => {
    // Asks for no membership, so that somebody about to join can read the form.
    const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
    return { form: chat.joinForm };
  }),

  route(
    'PUT',
    '/chats/:id/join-form',
    { body: { questions: list(text(0, 200), 0, 3), rules: text(0, 2000), review: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demand(member, 'approve');
      chat.joinForm = body;
      chatChanged(world, chat);
      // The form counts as enabled with a question or with rules; `review` alone is not enough.
      return { enabled: body.questions.length > 0 || body.rules !== '' };
    },
  ),

  route('GET', '/chats/:id/invites', {}, ({ world, me, at }) => {
    demand(entered(world, at.id, me).member, 'approve');
    // Revoked, expired and full links stay in the list, told apart by their state.
    const links = [...world.inviteLinks.values()].filter(({ chat }) => chat === at.id);
    return { invites: links.map((invite) => inviteRecord(world, invite)) };
  }),

  route(
    'POST',
    '/chats/:id/invites',
    {
      body: {
        label: text(0, 100),
        max_uses: orNull(whole(1, 100_000)),
        expires_in: orNull(whole(60, 31_536_000)),
        email: maybe(text(1, 200)),
        needs_approval: flag,
      },
    },
    ({ world, me, at, body }) => {
      demand(entered(world, at.id, me).member, 'approve');
      // An invite bound to an email works once, whatever max_uses says: 50 becomes 1. The lifetime
      // arrives in seconds and is stored as a time in milliseconds, so 3600 adds 3,600,000.
      const invite: InviteLink = {
        token: world.newId('i'),
        chat: at.id,
        label: body.label,
        uses: 0,
        maxUses: body.email === undefined ? body.max_uses : 1,
        expiresAt: body.expires_in === null ? null : world.now() + body.expires_in * 1000,
        needsApproval: body.needs_approval,
        email: body.email ?? null,
        revoked: false,
      };
      world.inviteLinks.set(invite.token, invite);
      return { invite: inviteRecord(world, invite) };
    },
  ),

  route('DELETE', '/chats/:id/invites/:invite', {}, ({ world, me, at }) => {
    demand(entered(world, at.id, me).member, 'approve');
    const invite = world.inviteLinks.get(at.invite) ?? refuse(404, 'invite_not_found');
    // Marked rather than deleted, so that the link stays in the list and opening it says 'revoked'
    // instead of not found.
    invite.revoked = true;
    return {};
  }),

  route('GET', '/invites/:token', {}, ({ world, me, at }) => {
    const invite = world.inviteLinks.get(at.token) ?? refuse(404, 'invite_not_found');
    // An invite whose chat is gone gets the same answer as an unknown token.
    const chat = world.chats.get(invite.chat) ?? refuse(404, 'invite_not_found');
    return {
      member: chat.members.has(me),
      chat: listedChat(world, chat, me),
      state: inviteState(world, invite),
      needs_approval: invite.needsApproval,
    };
  }),

  route('POST', '/invites/:token/redeem', {}, ({ world, me, at }) => {
    const invite = world.inviteLinks.get(at.token) ?? refuse(404, 'invite_not_found');
    const chat = world.chats.get(invite.chat) ?? refuse(404, 'invite_not_found');
    // Comes first, so a member who opens the link again uses nothing up and gets in even if it has
    // expired since.
    if (chat.members.has(me)) return { status: 'member', chat_id: chat.id };
    if (chat.banned.has(me)) refuse(403, 'banned');
    const state = inviteState(world, invite);
    // The state becomes part of the error code, such as 'invite_expired' or 'invite_full'.
    if (state !== 'active') refuse(410, `invite_${state}`);
    if (invite.email !== null && world.accounts.get(me)?.email !== invite.email)
      refuse(403, 'invite_wrong_email');
    // Counted after the last check, so refused attempts cost nothing. A request that waits for
    // approval already takes up a use.
    invite.uses += 1;
    if (!invite.needsApproval) {
      enter(world, chat, me);
      return { status: 'member', chat_id: chat.id };
    }
    // Keyed by account, so asking again replaces the earlier request and its time.
    chat.joinRequests.set(me, { at: world.now() });
    return { status: 'pending', chat_id: chat.id };
  }),
];
