/*
 * Covers the ways into a community: joining directly, accepting a personal invitation or redeeming
 * an invite link, along with the team's handling of links and requests. Each way that ends in
 * membership goes through `enter`; where approval is needed, an entry in `chat.joinRequests` waits
 * until it is accepted or declined. Links are kept in a map by token, and their state is worked
 * out from revocation, expiry and uses whenever it is read. A use is counted when somebody gets
 * in, not when they ask.
 */
import type { InviteRecord, InviteState } from '../../src/lib/records';
import { demand, demandTeam, entered } from '../access';
import { flag, list, maybe, one, orNull, text, whole } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { brandOf, listedChat, userRecord } from '../views';
import { type Chat, inWorld, type World } from '../world';
import { entranceFor } from './access';
import { enter } from './member';
import { subscriptionOf } from './paid';
import { awaitsPayment, settlePayments } from './payment';
import { EMAIL } from './sign-in';
import { unmetRequirements } from './verification';

/**
 * The token serves as the map key, as the id in records and as the last part of the URL.
 */
interface InviteLink {
  token: string;
  chat: string;
  label: string;
  uses: number;
  /**
   * `null` means no limit.
   */
  maxUses: number | null;
  /**
   * In milliseconds, on the clock of `world.now()`; `null` means that the link doesn't expire.
   */
  expiresAt: number | null;
  needsApproval: boolean;
  /** Only the account with this address may use it. */
  email: string | null;
  /**
   * A revoked link stays in the map, so it is still listed and redeeming it answers
   * `invite_revoked` rather than not found.
   */
  revoked: boolean;
}

const inviteLinksOf = inWorld(() => new Map<string, InviteLink>());

/**
 * Goes through all links of the world. The routes below search only this result, which keeps one
 * community's team away from another's links.
 */
const inviteLinksTo = (world: World, id: string) =>
  [...inviteLinksOf(world).values()].filter(({ chat }) => chat === id);

/** Per community, without revoked ones. */
const MOST_LINKS = 100;
/**
 * In seconds, like `expires_in`: 365 days.
 */
const YEAR = 31_536_000;

/** Creates an invite link that anybody can use, unless `change` says otherwise. */
export function addInvite(
  world: World,
  chat: string,
  change: Partial<InviteLink> = {},
): InviteLink {
  // `change` is spread last, so whatever it holds replaces the defaults, even the token.
  const invite: InviteLink = {
    token: world.newId('i'),
    chat,
    label: '',
    uses: 0,
    maxUses: null,
    expiresAt: null,
    needsApproval: false,
    email: null,
    revoked: false,
    ...change,
  };
  inviteLinksOf(world).set(invite.token, invite);
  return invite;
}

/**
 * The first reason that applies wins: a link that is both expired and used up reports `expired`.
 * It expires at the very moment of `expiresAt`, and is full once `uses` reaches `maxUses`.
 */
const inviteState = (world: World, invite: InviteLink): InviteState => {
  if (invite.revoked) return 'revoked';
  if (invite.expiresAt !== null && invite.expiresAt <= world.now()) return 'expired';
  return invite.maxUses !== null && invite.uses >= invite.maxUses ? 'full' : 'active';
};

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

/** Accepts an account's request to join. */
export function letIn(world: World, chat: Chat, account: string) {
  // Only a request made through a link carries its token; a direct one finds no link and counts no
  // use. This has to be read before the request is deleted.
  const invite = inviteLinksOf(world).get(chat.joinRequests.get(account)?.invite ?? '');
  if (invite) invite.uses += 1;
  chat.joinRequests.delete(account);
  enter(world, chat, account);
}

export const joiningRoutes = [
  route(
    'POST',
    '/chats/:id/join',
    {
      body: {
        note: maybe(text(0, 300)),
        answers: maybe(list(text(0, 1000), 0, 3)),
        accept_rules: maybe(one(true, false)),
      },
    },
    ({ world, me, at, body }) => {
      const chat = world.chats.get(at.id) ?? refuse(404, 'chat_not_found');
      // Members and banned accounts get a status at once, before payments are settled or any
      // condition is examined.
      if (chat.members.has(me)) return { status: 'member' };
      if (chat.banned.has(me)) return { status: 'banned' };
      // Comes before the subscription and entrance checks, so that they see the state after
      // settling.
      settlePayments(world, me);
      // A subscription opens a private chat to this route. Support chats and direct messages stay
      // closed to it either way.
      const isPrivate = chat.visibility === 'private' && !subscriptionOf(world, chat, me);
      if (isPrivate || chat.support || chat.kind === 'dm') refuse(403, 'private');
      const entrance = entranceFor(world, chat, me);
      if (entrance === 'deny')
        return { status: 'needs_access', unavailable: awaitsPayment(world, chat, me) };
      const unmet = unmetRequirements(world, chat.id, me);
      if (unmet) return { status: 'needs_verify', ...unmet };
      const { questions, rules, review } = chat.joinForm;
      // Answers are paired with questions by position, and missing ones become blank. Two
      // questions answered with "yes" and a space therefore fail with `answers_required`.
      const answers = questions.map((q, i) => ({ q, a: body.answers?.[i]?.trim() ?? '' }));
      if (answers.some(({ a }) => a === '')) refuse(400, 'answers_required');
      if (rules !== '' && !body.accept_rules) refuse(400, 'rules_not_accepted');
      // Any one of these is enough for a request. `review` has an effect only if the form has a
      // question or rules; with an empty form it holds nobody back.
      if (
        entrance === 'request' ||
        chat.visibility === 'request' ||
        (review && (questions.length > 0 || rules !== ''))
      ) {
        // Replaces an earlier request of the same account, so there is at most one per account.
        chat.joinRequests.set(me, { note: body.note, answers, at: world.now() });
        // Tells only the members who may approve requests.
        for (const { account, perms } of chat.members.values())
          if (perms.includes('approve')) world.hub.toAccount(account, { type: 'request' });
        return { status: 'pending' };
      }
      enter(world, chat, me);
      return { status: 'member' };
    },
  ),

  route('GET', '/chats/:id/join-form', {}, ({ world, at }) => {
    // Doesn't ask for membership, since the form has to be readable before joining.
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
      // Replaces the whole form. One without questions and rules counts as switched off.
      chat.joinForm = body;
      chatChanged(world, chat);
      return { enabled: body.questions.length > 0 || body.rules !== '' };
    },
  ),

  route('GET', '/chats/:id/requests', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demand(member, 'approve');
    return {
      requests: [...chat.joinRequests].map(([id, { note, answers, registered }]) => ({
        ...userRecord(world, world.accounts.get(id)!),
        note,
        answers,
        registered,
      })),
    };
  }),

  route(
    'POST',
    '/chats/:id/requests/:rid',
    { body: { approve: one(true, false) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demand(member, 'approve');
      if (!chat.joinRequests.has(at.rid)) refuse(404, 'user_not_found');
      if (body.approve) return letIn(world, chat, at.rid);
      // Declining only removes the request. It doesn't ban, so the account may ask again.
      chat.joinRequests.delete(at.rid);
      world.hub.toAccount(at.rid, { type: 'declined' });
    },
  ),

  route('GET', '/me/invites', {}, ({ world, me }) => ({
    invites: [...(world.invitations.get(me) ?? [])].map(([id, by]) => {
      // Each entry leads from a chat's id to the account that sent the invitation.
      const chat = world.chats.get(id)!;
      // If the inviter's account is gone, the invitation is still listed, with blank names.
      const { name = '', username = '' } = world.accounts.get(by) ?? {};
      const { title, avatar } = chat;
      const brand = brandOf(world, chat);
      return {
        chat: { id, title, avatar: world.picture(avatar), brand: brand && { name: brand.name } },
        by: { name, username },
      };
    }),
  })),

  route(
    'POST',
    '/me/invites/:id',
    { body: { accept: one(true, false) } },
    ({ world, me, at, body }) => {
      const chat = world.chats.get(at.id);
      // `delete` both checks that the invitation exists and uses it up, whether it is accepted or
      // declined. It runs before the chat is tested, so an invitation to a chat that no longer
      // exists is cleared as well, although the answer is 404.
      if (!world.invitations.get(me)?.delete(at.id) || !chat)
        return refuse(404, 'invite_not_found');
      if (body.accept && !chat.members.has(me)) enter(world, chat, me);
    },
  ),

  route('GET', '/chats/:id/invites', {}, ({ world, me, at }) => {
    demandTeam(entered(world, at.id, me).member);
    return {
      invites: inviteLinksTo(world, at.id).map((invite) => inviteRecord(world, invite)),
    };
  }),

  route(
    'POST',
    '/chats/:id/invites',
    {
      body: {
        label: text(0, 100),
        max_uses: orNull(whole(0)),
        expires_in: orNull(whole(0)),
        email: maybe(text()),
        needs_approval: flag,
      },
    },
    ({ world, me, at, body }) => {
      demandTeam(entered(world, at.id, me).member);
      const { max_uses: most, expires_in: seconds, email } = body;
      if (most !== null && (most < 1 || most > 100_000)) refuse(400, 'bad_max_uses');
      if (seconds !== null && (seconds < 60 || seconds > YEAR)) refuse(400, 'bad_expiry');
      if (email !== undefined && !EMAIL.test(email)) refuse(400, 'bad_email');
      // Revoked links don't count, so revoking one makes room for another.
      if (inviteLinksTo(world, at.id).filter(({ revoked }) => !revoked).length >= MOST_LINKS)
        refuse(400, 'too_many_invites');
      // A link tied to an address always has one use, whatever `max_uses` says. The address is
      // stored in lower case because redeeming compares it exactly. An `expires_in` of 3600
      // becomes now plus 3,600,000 ms.
      const invite = addInvite(world, at.id, {
        label: body.label,
        maxUses: body.email === undefined ? body.max_uses : 1,
        expiresAt: body.expires_in === null ? null : world.now() + body.expires_in * 1000,
        needsApproval: body.needs_approval,
        email: email?.toLowerCase() ?? null,
      });
      return { invite: inviteRecord(world, invite) };
    },
  ),

  route('DELETE', '/chats/:id/invites/:invite', {}, ({ world, me, at }) => {
    demandTeam(entered(world, at.id, me).member);
    const invite = inviteLinksTo(world, at.id).find(({ token }) => token === at.invite);
    if (!invite) return refuse(404, 'invite_not_found');
    invite.revoked = true;
  }),

  route('GET', '/invites/:token', {}, ({ world, me, at }) => {
    const invite = inviteLinksOf(world).get(at.token) ?? refuse(404, 'invite_not_found');
    const chat = world.chats.get(invite.chat) ?? refuse(404, 'invite_not_found');
    // Passes on only these few fields. The preview works for expired, full and revoked links too
    // and reports their state.
    const { id, title, about, format, brand, member_count } = listedChat(world, chat, me);
    return {
      member: chat.members.has(me),
      chat: { id, title, about, format, brand, member_count },
      state: inviteState(world, invite),
      needs_approval: invite.needsApproval,
    };
  }),

  route('POST', '/invites/:token/redeem', {}, ({ world, me, at }) => {
    const invite = inviteLinksOf(world).get(at.token) ?? refuse(404, 'invite_not_found');
    const chat = world.chats.get(invite.chat) ?? refuse(404, 'invite_not_found');
    // Comes before the state check, so a member who opens an old link again is simply sent to the
    // chat and spends no use.
    if (chat.members.has(me)) return { status: 'member', chat_id: chat.id };
    if (chat.banned.has(me)) refuse(403, 'banned');
    const state = inviteState(world, invite);
    // The code names the reason, such as `invite_full`.
    if (state !== 'active') refuse(410, `invite_${state}`);
    if (invite.email !== null && world.accounts.get(me)?.email !== invite.email)
      refuse(403, 'invite_wrong_email');
    if (!invite.needsApproval) {
      invite.uses += 1;
      enter(world, chat, me);
      return { status: 'member', chat_id: chat.id };
    }
    // Keeps the token with the request, so that `letIn` can count the use once it is accepted.
    chat.joinRequests.set(me, { at: world.now(), invite: invite.token });
    return { status: 'pending', chat_id: chat.id };
  }),
];
