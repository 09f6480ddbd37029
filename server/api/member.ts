/*
 * Lists the members of a chat and changes who belongs to it and what they may do. Actions of the
 * team on one member go through subject, which finds both people and refuses targets out of the
 * caller's reach; the routes then change the member, write to the log and tell the chat. Joining
 * and leaving are done by enter and leave, which keep the updates channel in step with its chat.
 */
import type { Permission } from '../../src/lib/records';
import { demand, demandTeam, entered, isTeam, may } from '../access';
import { digits, list, maybe, one, text, whole } from '../checks';
import { chatChanged, post, rightsChanged } from '../posting';
import { refuse, route } from '../router';
import { TEXTS } from '../texts';
import { identityFor, userRecord, withoutOff } from '../views';
import { type Chat, type Member, newMember, PERMISSIONS, type World } from '../world';
import { logged } from './log';
import { refundRemoved } from './paid';
import { cancelRequests } from './private-request';

const PAGE = 50;
/**
 * Sort order of the list: owners, then admins, then members. The first page depends on the team
 * being in front.
 */
const RANK = { owner: 0, admin: 1, member: 2 };

/**
 * Shows a member as the reader may see them. An anonymous member appears to others with the id and
 * name from identityFor, without username and avatar, but sees their own account in the list.
 */
function memberRecord(world: World, chat: Chat, member: Member, reader: string) {
  const account = world.accounts.get(member.account)!;
  const hidden = member.anonymous && member.account !== reader;
  const shown = hidden ? identityFor(chat, member.account, reader) : account;
  return {
    id: shown.id,
    name: shown.name,
    ...(!hidden && { username: account.username, avatar: world.picture(account.avatar) }),
    role: member.role,
    verified: false,
    ...withoutOff({
      title: member.title,
      anon: member.anonymous,
      alias: member.anonymous && identityFor(chat, member.account, reader).alias,
    }),
    muted: member.silencedUntil > world.now(),
    ...(isTeam(member) && { perms: member.perms }),
  };
}

/**
 * Adds the account as a plain member and drops its request to join. In a channel no message
 * announces it.
 */
export function enter(world: World, chat: Chat, account: string, written: string = TEXTS.joined) {
  const member = newMember(account, 'member', world.now());
  chat.members.set(account, member);
  chat.joinRequests.delete(account);
  if (chat.format !== 'channel')
    post(world, chat, { kind: 'system', sender: account, text: written });
  // Set after the message about joining is posted, so neither that message nor the older history
  // counts as unread.
  member.lastRead = chat.messages.length;
  world.hub.toAccount(account, { type: 'joined' });
  if (chat.updatesChannel !== null) {
    const channel = world.chats.get(chat.updatesChannel);
    // The updates channel gets a membership of its own, without a message there.
    channel?.members.set(account, newMember(account, 'member', world.now()));
  }
}

/** Removes a member, with their requests and sockets, also from the updates channel. */
export function leave(world: World, chat: Chat, account: string) {
  chat.members.delete(account);
  cancelRequests(world, chat.id, account);
  // The event must go out before the next line closes the sockets, or the app wouldn't learn why
  // it was cut off.
  world.hub.inChat(chat.id, (reader) => (reader === account ? { type: 'kicked' } : null));
  world.hub.cut(4003, (line) => line.chat === chat.id && line.account === account);
  if (chat.updatesChannel !== null) {
    const channel = world.chats.get(chat.updatesChannel);
    // The channel is left in the same way, with its own requests and sockets.
    if (channel) leave(world, channel, account);
  }
}

/** A coach in a course's group: an owner with a title, whom only the group's creator can change. */
const isCoachOf = (chat: Chat, other: Member, member: Member) =>
  chat.academy !== null &&
  chat.kind === 'group' &&
  other.role === 'owner' &&
  other.title.trim() !== '' &&
  other !== member &&
  chat.createdBy === member.account;

/** The member that a team's action is about, if the caller may do it. */
function subject(world: World, id: string, uid: string, me: string, permission: Permission) {
  const { chat, member } = entered(world, id, me);
  const other = chat.members.get(uid) ?? refuse(404, 'user_not_found');
  demand(member, permission);
  // Nobody can act on themselves. Owners are out of reach except for a coach, and admins can be
  // changed by those who may add admins. A caller with the right to ban but not to add admins can
  // thus mute members, not admins.
  const isOutOfReach =
    other === member ||
    (other.role === 'owner' && !isCoachOf(chat, other, member)) ||
    (other.role === 'admin' && !may(member, 'add_admins'));
  if (isOutOfReach) refuse(403, 'cannot_moderate_admin');
  return { chat, member, other };
}

/** Admins can only give or take permissions that they have themselves. */
const permsBy = (member: Member, other: Member, wanted: readonly Permission[]) =>
  PERMISSIONS.filter((one) => (may(member, one) ? wanted : other.perms).includes(one));

export const memberRoutes = [
  route(
    'GET',
    '/chats/:id/members',
    { query: { offset: maybe(digits()), q: maybe(text(0, 100)) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      const hidden = chat.hideMembers && !isTeam(member);
      const wanted = (query.q ?? '').trim().replace(/^@/, '').toLowerCase();
      // Records are made before the search, so it looks through the names the reader is shown.
      // Searching the accounts instead would reveal who is behind an anonymous member.
      const all = [...chat.members.values()]
        .filter((other) => !hidden || isTeam(other))
        .map((other) => memberRecord(world, chat, other, me))
        .filter((m) => `${m.name}\n${m.username ?? ''}`.toLowerCase().includes(wanted))
        .sort((a, b) => RANK[a.role] - RANK[b.role]);
      const from = query.offset ?? 0;
      // The whole team is on the first page.
      const end = Math.max(from + PAGE, all.filter((m) => m.role !== 'member').length);
      // With 70 people in the team, the first page ends at 70 instead of 50 and "next" is 70. With
      // 3 it ends at 50.
      return { members: all.slice(from, end), next: end < all.length ? end : null, hidden };
    },
  ),

  route(
    'POST',
    '/chats/:id/members',
    { body: { username: text(1, 40) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      if (!chat.memberPerms.invite) demand(member, 'approve');
      const username = body.username.replace(/^@/, '').toLowerCase();
      const account = [...world.accounts.values()].find((other) => other.username === username);
      if (!account) return refuse(404, 'user_not_found');
      if (chat.members.has(account.id)) return { status: 'member' };
      if (chat.banned.has(account.id)) refuse(403, 'blocked');
      // Accounts that can't be found by others, or that blocked the caller, get an invitation
      // instead. The answer is the same for both, so it doesn't reveal a block.
      if (account.discoverable && !account.blocked.has(me)) {
        enter(world, chat, account.id, TEXTS.added);
        return { status: 'added' };
      }
      const invited = world.invitations.get(account.id) ?? new Map<string, string>();
      // Inviting again to the same chat replaces the earlier inviter and adds no second
      // invitation.
      world.invitations.set(account.id, invited.set(chat.id, me));
      world.hub.toAccount(account.id, { type: 'invite' });
      return { status: 'invited' };
    },
  ),

  route(
    'POST',
    '/chats/:id/members/:uid/mute',
    { body: { duration: maybe(whole(1)) } },
    ({ world, me, at, body }) => {
      const { chat, member, other } = subject(world, at.id, at.uid, me, 'ban');
      const { duration } = body;
      // The duration is in seconds. Without one the member stays muted until "unmute" sets the
      // time back to 0.
      other.silencedUntil = duration === undefined ? Infinity : world.now() + duration * 1000;
      logged(world, chat, member, 'mute', { target: other });
      chatChanged(world, chat);
    },
  ),

  ...(['unmute', 'promote', 'demote', 'ban'] as const).map((action) =>
    route('POST', `/chats/:id/members/:uid/${action}`, {}, ({ world, me, at }) => {
      const isPost = action === 'promote' || action === 'demote';
      // The first ban has already removed the member, so subject would answer 404 to the repeat.
      // The caller's right is still checked.
      if (action === 'ban' && world.chats.get(at.id)?.banned.has(at.uid)) {
        demand(entered(world, at.id, me).member, 'ban');
        return; // a repeat after a lost answer
      }
      const { chat, member, other } = subject(
        world,
        at.id,
        at.uid,
        me,
        isPost ? 'add_admins' : 'ban',
      );
      if (action === 'ban') refundRemoved(world, chat, at.uid);
      logged(world, chat, member, action, { target: other });
      if (action === 'unmute') other.silencedUntil = 0;
      if (action === 'promote')
        Object.assign(other, { role: 'admin', perms: permsBy(member, other, PERMISSIONS) });
      if (action === 'demote') Object.assign(other, { role: 'member', title: '', perms: [] });
      if (action === 'ban') {
        // The ban is noted and an open invitation withdrawn, so that neither an old invitation nor
        // a new one from a member brings the person back.
        chat.banned.add(at.uid);
        world.invitations.get(at.uid)?.delete(chat.id);
        leave(world, chat, at.uid);
      }
      if (isPost) rightsChanged(world, chat, at.uid);
      else chatChanged(world, chat);
    }),
  ),

  route('POST', '/chats/:id/members/:uid/unban', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demand(member, 'ban');
    // Does nothing for someone who isn't banned, so a repeat adds no second entry to the log. The
    // target is built from the id because a ban deletes the member.
    if (chat.banned.delete(at.uid))
      logged(world, chat, member, 'unban', { target: { account: at.uid, anonymous: false } });
  }),

  route(
    'PUT',
    '/chats/:id/members/:uid/perms',
    { body: { perms: list(one(...PERMISSIONS), 0, 8) } },
    ({ world, me, at, body }) => {
      const { chat, member, other } = subject(world, at.id, at.uid, me, 'add_admins');
      if (other.role !== 'admin') refuse(404, 'user_not_found');
      // The list replaces the permissions that the caller has; the others stay. If the caller has
      // "ban" and "pin" and sends "pin" for an admin with "ban" and "delete", the admin ends up
      // with "pin" and "delete".
      other.perms = permsBy(member, other, body.perms);
      rightsChanged(world, chat, at.uid);
    },
  ),

  route('GET', '/chats/:id/banned', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandTeam(member);
    return { users: [...chat.banned].map((id) => userRecord(world, world.accounts.get(id)!)) };
  }),

  route('POST', '/chats/:id/leave', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    // An owner who left would leave the chat without its owner.
    if (member.role === 'owner') refuse(403, 'owner_cannot_leave');
    leave(world, chat, me);
    // The member object is still at hand after its removal from the chat, so the entry keeps
    // whether they were anonymous.
    logged(world, chat, member, 'leave');
    if (chat.format !== 'channel')
      post(world, chat, { kind: 'system', sender: me, text: TEXTS.left });
  }),
];
