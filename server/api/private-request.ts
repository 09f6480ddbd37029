/*
 * Lets members of a group write privately to its team, and lets the team accept, hold or reject
 * what they wrote. A request starts as pending and leaves that state through `decide`, which sets
 * the time and tells both sides; being on hold is a flag on a pending request, not a status.
 * Accepting opens a support chat first and links it to the request. Requests are in
 * `world.requests`, where insertion order serves as age, and blocked senders are in a map by
 * group. The routes first check the caller's role with `asMember`, `asTeam` or `asReviewer`.
 */
import type { PrivateRequestRecord } from '../../src/lib/records';
import { entered, isPrivateStaff, supportIsOpen } from '../access';
import { digits, maybe, one, text } from '../checks';
import { reviewers } from '../posting';
import { type Call, mistake, refuse, route } from '../router';
import { chatFor } from '../views';
import { type Chat, inWorld, type PrivateRequest, type World } from '../world';
import { REASONS, report } from './report';
import { openSupport } from './support';

const MINUTE = 60_000;
const HOUR = 60 * MINUTE;
/**
 * How long a member must wait after a rejection before writing to the same group again.
 */
const COOLDOWN_MS = 12 * HOUR;
/**
 * Counts a member's requests to all groups together.
 */
const REQUESTS_A_DAY = 5;
/**
 * Includes the text that opened the request, so two more may follow.
 */
const MESSAGES = 3;
const TEXT_LIMIT = 4000;

/** Group id -> members who may not write requests to its team, and since when. */
const blocksOf = inWorld(() => new Map<string, Map<string, number>>());

/** Blocks an account's further requests to the team. */
export function blockSender(world: World, group: string, account: string, at = world.now()) {
  // Blocking an account again just updates the time.
  const blocked = blocksOf(world).get(group) ?? new Map<string, number>();
  blocksOf(world).set(group, blocked.set(account, at));
}

/** Whether the group's members may write requests to the team. */
const takesRequests = (chat: Chat) =>
  (chat.kind === 'group' || chat.kind === 'community') &&
  chat.format !== 'channel' &&
  chat.parent === null;

/**
 * An account that no longer exists gives an empty name and no avatar, so old requests can still be
 * listed.
 */
const studentRecord = (world: World, id: string) => {
  const { name = '', avatar = null } = world.accounts.get(id) ?? {};
  return { name, avatar: world.picture(avatar) };
};

/**
 * The same request looks different to its sender and to the team. A cancelled one keeps its entry
 * but shows no texts to anyone. Otherwise there must be at least one message, since the first
 * serves as the note.
 */
function recordFor(world: World, request: PrivateRequest, reader: string): PrivateRequestRecord {
  const gone = request.status === 'cancelled';
  return {
    id: request.id,
    student: { id: request.student, ...studentRecord(world, request.student) },
    student_id: request.student,
    parent_chat_id: request.chat,
    parent_title: world.chats.get(request.chat)?.title ?? '',
    status: request.status,
    // The sender must not learn that the request was put on hold.
    held: request.held && request.student !== reader,
    note: gone ? '' : request.messages[0]!.text,
    messages: gone ? [] : request.messages,
    created_at: request.createdAt,
    ...(request.decidedAt > 0 && { decided_at: request.decidedAt }),
    ...(request.supportChat !== null && { support_chat_id: request.supportChat }),
  };
}

type News = 'private_request' | 'private_request_updated' | 'private_request_decided';

/**
 * Carries just the ids; the texts aren't part of the event.
 */
const tellReviewers = (world: World, group: Chat, type: News, request: PrivateRequest) => {
  for (const { account } of reviewers(group))
    world.hub.toAccount(account, { type, chat_id: group.id, request_id: request.id });
};

/** Sends a member's request to a group's team. `change` sets fields such as its status. */
export function openRequest(
  world: World,
  group: Chat,
  student: string,
  texts: readonly string[],
  change: Partial<PrivateRequest> = {},
): PrivateRequest {
  // Read from `change` before the request is built, because the message ids and times derive from
  // them. For the id `pr_1`, two texts become `initial_pr_1` at position 1 and `rq_pr_1_1` at
  // position 2, a minute later.
  const id = change.id ?? world.newId('pr_');
  const createdAt = change.createdAt ?? world.now();
  const request: PrivateRequest = {
    id,
    student,
    chat: group.id,
    status: 'pending',
    held: false,
    messages: texts.map((written, i) => ({
      id: i === 0 ? `initial_${id}` : `rq_${id}_${i}`,
      text: written,
      position: i + 1,
      created_at: createdAt + i * MINUTE,
      hidden: false,
    })),
    createdAt,
    decidedAt: 0,
    supportChat: null,
    ...change,
  };
  // Stored before the events go out, so that whoever reacts to one can find the request.
  world.requests.set(id, request);
  tellReviewers(world, group, 'private_request', request);
  world.hub.toAccount(student, { type: 'private_request', chat_id: group.id, request_id: id });
  return request;
}

/**
 * Doesn't check the current status, so callers must pass a pending request. The group must still
 * be in `world.chats`: cancel the requests of a group before removing it.
 */
function decide(
  world: World,
  request: PrivateRequest,
  status: Exclude<PrivateRequest['status'], 'pending'>,
) {
  request.status = status;
  // A hold ends with the decision, so `held` is true for pending requests alone.
  request.held = false;
  request.decidedAt = world.now();
  const group = world.chats.get(request.chat)!;
  world.hub.toAccount(request.student, {
    type: `private_request_${status}`,
    chat_id: group.id,
    request_id: request.id,
    ...(request.supportChat !== null && { support_chat_id: request.supportChat }),
  });
  tellReviewers(world, group, 'private_request_decided', request);
}

/** Opens the private chat of a request, and returns its id. */
export function acceptRequest(
  world: World,
  group: Chat,
  request: PrivateRequest,
  coach: string,
): string {
  const { id } = openSupport(world, group, request, coach);
  // Must precede `decide`, which puts the chat's id in the event to the student.
  request.supportChat = id;
  decide(world, request, 'accepted');
  return id;
}

/** Ends every open request of a group, or of one member of it. */
export function cancelRequests(world: World, group: string, student?: string) {
  // Changing requests during the loop is fine, as `decide` neither adds nor removes entries.
  for (const request of world.requests.values())
    if (
      request.chat === group &&
      request.status === 'pending' &&
      (student === undefined || request.student === student)
    )
      decide(world, request, 'cancelled');
}

/**
 * Returns the group if the account may write to its team. Anyone with a role other than `member`
 * is refused.
 */
function asMember(world: World, id: string, me: string): Chat {
  const { chat, member } = entered(world, id, me);
  if (!takesRequests(chat) || !chat.privateChat) refuse(403, 'private_chat_disabled');
  if (member.role !== 'member') refuse(403, 'member_only');
  return chat;
}

/** The chat, if the account receives the group's requests; also while it takes none. */
function asTeam(world: World, id: string, me: string): Chat {
  const { chat, member } = entered(world, id, me);
  if (!takesRequests(chat)) refuse(403, 'private_chat_disabled');
  if (!isPrivateStaff(chat, member)) refuse(403, 'private_staff_only');
  return chat;
}

/**
 * Like `asTeam`, but also requires that the group takes requests at the moment.
 */
function asReviewer(world: World, id: string, me: string): Chat {
  const chat = asTeam(world, id, me);
  if (!chat.privateChat) refuse(403, 'private_chat_disabled');
  return chat;
}

/**
 * The limit counts the text as written, with outer spaces: 4000 characters pass, 4001 don't. The
 * routes accept far longer bodies, so that a long text gets this specific error.
 */
function checkText(written: string) {
  if (written.trim() === '') refuse(400, 'empty');
  if (written.length > TEXT_LIMIT) refuse(400, 'request_text_too_long');
}

/**
 * Someone else's request, or one in another group, gets the same answer as an unknown id.
 */
function ownRequest(world: World, id: string, group: string, me: string): PrivateRequest {
  const request = world.requests.get(id);
  return request?.chat === group && request.student === me
    ? request
    : refuse(404, 'private_request_inactive');
}

const listQuery = {
  status: maybe(one('pending', 'held')),
  limit: maybe(digits(0, 100)),
  cursor: maybe(text(1, 80)),
};

/** One page of the requests that the account may decide, newest first. */
function reviewPage(
  {
    world,
    me,
    query,
  }: Pick<Call, 'world' | 'me'> & { query: { status?: string; limit?: number; cursor?: string } },
  groups: Set<string>,
) {
  // Held requests are still pending, so without a status filter both sorts are listed. With
  // `pending`, those on hold are left out.
  const open = [...world.requests.values()]
    .filter(
      ({ chat, status, held }) =>
        groups.has(chat) &&
        status === 'pending' &&
        (query.status === undefined || held === (query.status === 'held')),
    )
    .reverse();
  // The cursor is the last id of the previous page, so the page starts one after it. An id that
  // isn't found gives -1 + 1 = 0, which is told apart from a first page by the cursor being set.
  // This also happens when that request was decided in the meantime.
  const from = query.cursor === undefined ? 0 : open.findIndex(({ id }) => id === query.cursor) + 1;
  if (query.cursor !== undefined && from === 0)
    return { requests: [], next_cursor: null, count: open.length };
  // With 70 open requests and the default of 30, pages start at 0, 30 and 60. The last has 10, and
  // 60 + 10 isn't below 70, so there is no next cursor. `count` is the total for the filter, not
  // the page's size.
  const page = open.slice(from, from + (query.limit ?? 30));
  return {
    requests: page.map((request) => recordFor(world, request, me)),
    next_cursor: from + page.length < open.length ? (page.at(-1)?.id ?? null) : null,
    count: open.length,
  };
}

export const privateRequestRoutes = [
  route('GET', '/me/private', {}, ({ world, me }) => ({
    requests: [...world.requests.values()]
      .filter(({ student }) => student === me)
      .reverse()
      .map((request) => recordFor(world, request, me)),
    chats: [...world.chats.values()]
      .filter((chat) => chat.support?.student === me && chat.members.has(me))
      .map((chat) => chatFor(world, chat, me)),
  })),

  route('GET', '/me/private-requests', { query: listQuery }, (call) => {
    // Leaves out groups that have private chat switched off, as `asReviewer` does for a single
    // group.
    const groups = [...call.world.chats.values()].filter(
      (chat) =>
        takesRequests(chat) && chat.privateChat && isPrivateStaff(chat, chat.members.get(call.me)),
    );
    return reviewPage(call, new Set(groups.map(({ id }) => id)));
  }),

  route('GET', '/chats/:id/private/requests', { query: listQuery }, (call) => {
    // Called for its refusals; the returned chat isn't needed.
    asReviewer(call.world, call.at.id, call.me);
    return reviewPage(call, new Set([call.at.id]));
  }),

  route(
    'POST',
    '/chats/:id/private/requests',
    { body: { text: text(0, 100_000) } },
    ({ world, me, at, body }) => {
      const group = asMember(world, at.id, me);
      checkText(body.text);
      const now = world.now();
      // The daily limit needs the requests to all groups; the other checks look at this group.
      const mine = [...world.requests.values()].filter(({ student }) => student === me);
      const here = mine.filter(({ chat }) => chat === group.id);
      if (blocksOf(world).get(group.id)?.has(me)) refuse(403, 'private_request_unavailable');
      // An accepted request is no longer pending, so its open support chat is what stops the
      // member from starting a second talk.
      const talks = [...world.chats.values()].some(
        (chat) =>
          chat.parent === group.id && chat.support?.student === me && supportIsOpen(world, chat),
      );
      if (talks || here.some(({ status }) => status === 'pending'))
        refuse(409, 'private_request_active');
      // A request rejected at 08:00 allows a new one from 20:00 on. Withdrawing a request starts
      // no wait.
      if (here.some((r) => r.status === 'rejected' && r.decidedAt + COOLDOWN_MS > now))
        refuse(429, 'private_request_cooldown');
      // The window is the last 24 hours, not the calendar day, and withdrawn requests count too.
      // With five in it, the sixth is refused.
      if (mine.filter((r) => r.createdAt > now - 24 * HOUR).length >= REQUESTS_A_DAY)
        refuse(429, 'private_request_limit');
      const request = openRequest(world, group, me, [body.text]);
      return { request: recordFor(world, request, me) };
    },
  ),

  route(
    'POST',
    '/chats/:id/private/requests/:rid/messages',
    { body: { id: text(1, 64, /^rq_\w+$/), text: text(0, 100_000) } },
    ({ world, me, at, body }) => {
      const group = asMember(world, at.id, me);
      const request = ownRequest(world, at.rid, at.id, me);
      // The client chooses the id, so a resent message returns the stored one instead of a
      // duplicate. This comes before the other checks, so that a retry succeeds even if the
      // request has since been decided or is full.
      const before = request.messages.find(({ id }) => id === body.id);
      if (before) return { message: before };
      checkText(body.text);
      if (request.status !== 'pending') refuse(409, 'private_request_inactive');
      if (request.messages.length >= MESSAGES) refuse(409, 'private_request_message_limit');
      const message = {
        id: body.id,
        text: body.text,
        position: request.messages.length + 1,
        created_at: world.now(),
        hidden: false,
      };
      request.messages.push(message);
      tellReviewers(world, group, 'private_request_updated', request);
      world.hub.toAccount(me, {
        type: 'private_request_updated',
        chat_id: group.id,
        request_id: request.id,
      });
      return { message };
    },
  ),

  route('DELETE', '/chats/:id/private/requests/:rid', {}, ({ world, me, at }) => {
    // Being in the chat is enough here, so a member can withdraw a request after private chat was
    // switched off.
    entered(world, at.id, me);
    const request = ownRequest(world, at.rid, at.id, me);
    // `decide` changes the status that the next line reads. Withdrawing twice therefore succeeds,
    // while an accepted or rejected request is refused.
    if (request.status === 'pending') decide(world, request, 'cancelled');
    if (request.status !== 'cancelled') refuse(409, 'private_request_inactive');
    return { status: request.status };
  }),

  route(
    'POST',
    '/chats/:id/private/requests/:rid',
    { body: { action: one('accept', 'hold', 'reject'), block: maybe(one(true)) } },
    ({ world, me, at, body }) => {
      const group = asReviewer(world, at.id, me);
      const request = world.requests.get(at.rid);
      if (request?.chat !== group.id) return refuse(404, 'private_request_inactive');
      if (request.status !== 'pending') refuse(409, 'private_request_inactive');
      // Checked before any action, so a wrong combination changes nothing.
      if (body.block && body.action !== 'reject') mistake('"block" goes with "reject" only');
      // The status stays pending, so the request can still be accepted or rejected later. Only the
      // reviewers are told, because `recordFor` hides the hold from the sender.
      if (body.action === 'hold') {
        request.held = true;
        tellReviewers(world, group, 'private_request_decided', request);
        return { held: true };
      }
      if (body.action === 'accept') {
        return { chat_id: acceptRequest(world, group, request, me) };
      }
      // The block stops new requests; the current one ends through the rejection below.
      if (body.block) blockSender(world, group.id, request.student);
      decide(world, request, 'rejected');
      return {};
    },
  ),

  route(
    'POST',
    '/chats/:id/private/requests/:rid/report',
    { body: { reason: one(...REASONS), comment: maybe(text(0, 500)) } },
    ({ world, me, at, body }) => {
      // Reporting needs the same rights as deciding.
      asReviewer(world, at.id, me);
      const { reason, comment = '' } = body;
      const target = { kind: 'request', id: at.rid, chat: at.id } as const;
      report(world, { id: world.newId('rp_'), by: me, reason, comment, target });
    },
  ),

  route('GET', '/chats/:id/private/blocks', {}, ({ world, me, at }) => {
    // Uses `asTeam`, so that the team can manage blocks while private chat is off.
    const chat = asTeam(world, at.id, me);
    return {
      blocks: [...(blocksOf(world).get(chat.id) ?? [])].map(([id, blockedAt]) => ({
        user_id: id,
        student: studentRecord(world, id),
        blocked_at: blockedAt,
      })),
    };
  }),

  route('DELETE', '/chats/:id/private/blocks/:uid', {}, ({ world, me, at }) => {
    const chat = asTeam(world, at.id, me);
    // Does nothing if the account isn't blocked. The wait after a rejection still applies once the
    // block is gone.
    blocksOf(world).get(chat.id)?.delete(at.uid);
  }),
];
