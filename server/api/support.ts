/*
 * Runs the private chats between a member and a coach, from the accepted request to closing and
 * reopening. A chat's state is a closed flag and a deadline, both kept in chat.support, and the
 * people in the chat are told whenever these change. The two routes go through asCoach, so only
 * the chat's coach can use them.
 */
import { entered, isPrivateStaff, supportIsOpen } from '../access';
import { chatChanged, post } from '../posting';
import { refuse, route } from '../router';
import { TEXTS } from '../texts';
import { addChat, type Chat, newMember, type PrivateRequest, type World } from '../world';

/** An open private chat lasts this long after the coach's latest reply. */
const OPEN_MS = 24 * 3_600_000;

/** Opens the private chat of an accepted request, with the messages that the member has written. */
export function openSupport(
  world: World,
  group: Chat,
  request: PrivateRequest,
  coach: string,
  now = world.now(),
): Chat {
  const chat = addChat(world, {
    id: world.newId('sup_'),
    kind: 'support',
    title: group.title,
    visibility: 'private',
    parent: group.id,
    support: { closed: false, closesAt: now + OPEN_MS, student: request.student, coach },
  });
  chat.members.set(request.student, newMember(request.student, 'member', now));
  // The coach has the admin role here but none of its permissions.
  chat.members.set(coach, { ...newMember(coach, 'admin', now), perms: [] });
  // The member's earlier messages keep their own times and go in before the system line, so the
  // chat reads in order.
  for (const { text, created_at } of request.messages)
    post(world, chat, { sender: request.student, text, createdAt: created_at });
  post(world, chat, {
    kind: 'system',
    sender: coach,
    text: TEXTS.supportAccepted,
    createdAt: now,
  });
  // Has to follow the posts: it marks the whole opening history as read for both.
  for (const member of chat.members.values()) member.lastRead = chat.messages.length;
  return chat;
}

function tellStatus(world: World, chat: Chat) {
  const status = supportIsOpen(world, chat) ? 'open' : 'closed';
  const { closesAt } = chat.support!;
  world.hub.inChat(chat.id, () => ({ type: 'support_status', status, closes_at: closesAt }));
}

export function closeSupport(world: World, chat: Chat) {
  // Closing a closed chat posts no second notice.
  if (!chat.support || chat.support.closed) return;
  chat.support.closed = true;
  post(world, chat, { kind: 'system', sender: chat.support.coach, text: TEXTS.supportClosed });
  tellStatus(world, chat);
}

/** The coach's replies keep the chat open. */
export function keepOpen(world: World, chat: Chat, sender: string) {
  // Also ends here for chats without support. The deadline counts from now and isn't added to the
  // time left: a reply with 20 hours to go makes it 24.
  if (chat.support?.coach !== sender) return;
  chat.support.closesAt = world.now() + OPEN_MS;
  tellStatus(world, chat);
}

function asCoach(world: World, id: string, me: string) {
  const { chat } = entered(world, id, me);
  const support = chat.support ?? refuse(404, 'chat_not_found');
  const group = world.chats.get(chat.parent!);
  if (support.coach !== me) refuse(403, 'coach_only');
  // Someone who is no longer private staff of the group loses control of its support chats. If the
  // group itself is gone, this check is skipped, and the coach can still close the chat.
  if (group && !isPrivateStaff(group, group.members.get(me))) refuse(403, 'private_staff_only');
  return { chat, support, group };
}

export const supportRoutes = [
  route('POST', '/support/:id/close', {}, ({ world, me, at }) => {
    const { chat } = asCoach(world, at.id, me);
    closeSupport(world, chat);
    return { status: 'closed' };
  }),

  route('POST', '/support/:id/reopen', {}, ({ world, me, at }) => {
    const { chat, support, group } = asCoach(world, at.id, me);
    if (!group?.privateChat) refuse(403, 'private_chat_disabled');
    // For a chat that is still open nothing changes, and the answer carries the existing deadline.
    if (!supportIsOpen(world, chat)) {
      support.closed = false;
      support.closesAt = world.now() + OPEN_MS;
      post(world, chat, { kind: 'system', sender: me, text: TEXTS.supportReopened });
      tellStatus(world, chat);
      chatChanged(world, chat);
    }
    return { status: 'open', closes_at: support.closesAt };
  }),
];
