/*
 * Tracks how far a member has read a chat and which mentions of them are still unread. The two are
 * kept apart: moving the read position leaves the mentions as they are, and the other way round.
 * Changes go to the account through the hub, and both mention routes answer with a fresh snapshot
 * of what is left unread.
 */
import type { MentionPageRecord, MentionSnapshot } from '../../src/lib/records';
import { entered } from '../access';
import { digits, list, maybe, one, whole } from '../checks';
import { route } from '../router';
import { messageFor, type MessageView } from '../views';
import { type Member, PRIVATE_START } from '../world';

const snapshot = (member: Member): MentionSnapshot => ({
  unread_seqs: [...member.mentions].sort((a, b) => a - b),
  unread_count: member.mentions.size,
});

export const readingRoutes = [
  route(
    'POST',
    '/chats/:id/read',
    { body: { seq: whole(1, PRIVATE_START - 1) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      // The message count serves as the highest seq: 50 in a chat of 42 messages becomes 42.
      const position = Math.min(body.seq, chat.messages.length);
      // The position only moves forward. A late call from a device that is behind sends nothing
      // and gets the stored position back.
      if (position > member.lastRead) {
        member.lastRead = position;
        world.hub.toAccount(me, { type: 'read', chat_id: chat.id, last_read_seq: position });
      }
      return { last_read_seq: member.lastRead };
    },
  ),

  route(
    'GET',
    '/chats/:id/mentions',
    { query: { before: maybe(digits(1)), limit: maybe(digits(1, 100)), unread: maybe(one('1')) } },
    ({ world, me, at, query }): MentionPageRecord<MessageView> => {
      const { chat, member } = entered(world, at.id, me);
      const { before = Infinity, limit = 30 } = query;
      const all = chat.messages.filter(
        (message) =>
          message.seq < before &&
          message.seq > member.cleared &&
          message.mentions.has(me) &&
          (!query.unread || member.mentions.has(message.seq)),
      );
      // Takes the last `limit` matches in chat order and turns them round. With 45 matches and a
      // limit of 30, the first 15 stay behind and `has_older` is true.
      return {
        messages: all
          .slice(-limit)
          .reverse()
          .map((message) => messageFor(world, chat, message, me)),
        has_older: all.length > limit,
        ...snapshot(member),
      };
    },
  ),

  route(
    'POST',
    '/chats/:id/mentions/read',
    {
      body: { seqs: maybe(list(whole(1), 1, 500)), all: maybe(one(true)), up_to: maybe(whole(1)) },
    },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      // A Set may lose its current item during the loop without skipping others. One matching
      // selector is enough, and a missing `up_to` counts as 0.
      for (const seq of member.mentions)
        if (body.all || seq <= (body.up_to ?? 0) || body.seqs?.includes(seq))
          member.mentions.delete(seq);
      world.hub.toAccount(me, { type: 'mentions_read', chat_id: chat.id, ...snapshot(member) });
      return snapshot(member);
    },
  ),
];
