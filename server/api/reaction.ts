/*
 * Puts an account's emoji on a message, swaps it or takes it back. The route checks access, the
 * state of the chat and its reaction rules before `setReaction` rebuilds the message's map from
 * emoji to account ids. The answer holds just the reactions, taken from the caller's own view of
 * the message.
 */
import { reached, supportIsOpen } from '../access';
import { orNull, text } from '../checks';
import { changed } from '../posting';
import { refuse, route } from '../router';
import { messageFor } from '../views';
import type { Message } from '../world';

/** Sets an account's only reaction to a message. Emoji without users are dropped. */
export function setReaction(message: Message, account: string, emoji: string | null) {
  const next: Message['reactions'] = {};
  for (const [key, ids] of Object.entries(message.reactions)) {
    const others = ids.filter((id) => id !== account);
    if (others.length > 0) next[key] = others;
  }
  // With { a: [x, y], b: [z] }, setting b for x gives { a: [y], b: [z, x] }. With null, x is only
  // removed.
  if (emoji !== null) next[emoji] = [...(next[emoji] ?? []), account];
  message.reactions = next;
}

export const reactionRoutes = [
  route(
    'POST',
    '/chats/:id/messages/:seq/react',
    { body: { emoji: orNull(text(1, 44)) } },
    ({ world, me, at, body }) => {
      const { chat, message } = reached(world, at.id, at.seq, me);
      const { mode, allowed } = chat.reactions;
      if (chat.support && !supportIsOpen(world, chat)) refuse(403, 'support_closed');
      if (message.kind === 'deleted' || message.kind === 'system') refuse(400, 'kind_not_allowed');
      // Taking a reaction back skips the mode checks, so it still works after reactions were
      // switched off or limited.
      if (body.emoji !== null) {
        if (mode === 'none') refuse(403, 'reactions_off');
        if (mode === 'some' && !allowed.includes(body.emoji)) refuse(403, 'reaction_not_allowed');
      }
      setReaction(message, me, body.emoji);
      changed(world, chat, message);
      const { reactions } = messageFor(world, chat, message, me);
      return { message: { reactions } };
    },
  ),
];
