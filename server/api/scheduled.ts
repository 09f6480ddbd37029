/*
 * Holds text messages that are to be posted later, and lets people list, move, send or drop them.
 * An entry stays in the chat's `scheduled` map until it is sent or deleted. Rights and wording are
 * checked when it is created, and `sendScheduled` posts the stored result. Routes for a single
 * entry go through `ownScheduled`, which settles who may touch it.
 */
import { demandTeam, entered, may } from '../access';
import { maybe, one, orNull, text, whole } from '../checks';
import { post } from '../posting';
import { refuse, route } from '../router';
import type { Chat, Scheduled, World } from '../world';
import { asAllowed } from './filter';
import { checkRight } from './message';

/**
 * Finds an entry and checks the caller: the sender may always handle it, anyone else has to belong
 * to the team.
 */
function ownScheduled(world: World, id: string, sid: string, me: string) {
  const { chat, member } = entered(world, id, me);
  const entry = chat.scheduled.get(world.numbered(sid)) ?? refuse(404, 'scheduled_not_found');
  if (entry.sender !== me) demandTeam(member);
  return { chat, entry };
}

const scheduledRecord = (world: World, entry: Scheduled) => ({
  id: world.numberOf(entry.id),
  send_at: entry.sendAt,
  sender: { id: entry.sender, name: world.accounts.get(entry.sender)?.name ?? '' },
  text: entry.text,
  kind: 'text' as const,
});

/**
 * Exactly now is refused and exactly 365 days ahead is accepted. 86 400 000 is one day in
 * milliseconds.
 */
function checkTime(world: World, sendAt: number) {
  if (sendAt <= world.now()) refuse(400, 'send_at_past');
  if (sendAt > world.now() + 365 * 86_400_000) refuse(400, 'send_at_too_far');
}

export function sendScheduled(world: World, chat: Chat, id: string) {
  const entry = chat.scheduled.get(id);
  if (!entry) return;
  // Removed before posting, so a second call finds nothing and the message can't go out twice.
  chat.scheduled.delete(id);
  const { sender, text: written, replyTo, hidden } = entry;
  // If the sender is no longer a member, nothing is posted and the entry is gone all the same.
  if (chat.members.has(sender)) post(world, chat, { id, sender, text: written, replyTo, hidden });
}

export const scheduledRoutes = [
  route(
    'POST',
    '/chats/:id/scheduled',
    {
      body: {
        kind: one('text'),
        text: text(1, 8000),
        send_at: whole(1),
        reply_to: orNull(whole(1)),
        id: maybe(text(1, 64)),
      },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      const id = body.id ?? world.newId('sc_');
      // A repeated request with the same id ends here while the entry is waiting. This comes
      // before the checks, so the repeat isn't refused because its time has passed or the limit is
      // reached.
      if (chat.scheduled.has(id)) return;
      if (chat.support || chat.parent !== null) refuse(403, 'private_not_allowed');
      checkRight(world, chat, member, 'text', body.text);
      checkTime(world, body.send_at);
      // Counts the caller's own entries in this chat. With 99 waiting another one is accepted,
      // with 100 it isn't.
      if ([...chat.scheduled.values()].filter(({ sender }) => sender === me).length >= 100)
        refuse(400, 'too_many_scheduled');
      // The text and `hidden` are stored as `asAllowed` returns them, since sending doesn't run
      // this step again.
      const allowed = asAllowed(world, chat, member, body);
      chat.scheduled.set(id, {
        id,
        sender: me,
        text: allowed.text,
        hidden: allowed.hidden,
        replyTo: body.reply_to,
        sendAt: body.send_at,
      });
    },
  ),

  route('GET', '/chats/:id/scheduled', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    // Whoever has the 'post' right sees all entries, others just their own.
    const mine = [...chat.scheduled.values()].filter((e) => may(member, 'post') || e.sender === me);
    return {
      scheduled: mine
        .sort((a, b) => a.sendAt - b.sendAt)
        .map((entry) => scheduledRecord(world, entry)),
    };
  }),

  route('POST', '/chats/:id/scheduled/:sid/send', { body: {} }, ({ world, me, at }) => {
    const { chat, entry } = ownScheduled(world, at.id, at.sid, me);
    sendScheduled(world, chat, entry.id);
  }),

  route(
    'PATCH',
    '/chats/:id/scheduled/:sid',
    { body: { send_at: whole(1) } },
    ({ world, me, at, body }) => {
      const { entry } = ownScheduled(world, at.id, at.sid, me);
      checkTime(world, body.send_at);
      entry.sendAt = body.send_at;
    },
  ),

  route('DELETE', '/chats/:id/scheduled/:sid', {}, ({ world, me, at }) => {
    const { chat, entry } = ownScheduled(world, at.id, at.sid, me);
    chat.scheduled.delete(entry.id);
  }),
];
