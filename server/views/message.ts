/*
 * Builds the record of a message for one reader, so two members can get different versions of the
 * same message. `messageFor` decides from the reader's membership what they may read, takes the
 * identity of the sender from `senderFor`, and adds the parts that depend on the reader, such as
 * the reply preview and the mention fields. `pollFor` does the same for a poll: it holds back the
 * tallies and the answer according to who asks and whether the poll is over.
 */
import type { MessageRecord, PollRecord } from '../../src/lib/records';
import { isTeam, pollIsOver, sees } from '../access';
import { type Chat, findMessage, isPrivateSeq, type Message, type World } from '../world';
import { senderFor, shownName } from './sender';
import { withoutOff } from './without-off';

function pollFor(world: World, chat: Chat, message: Message, reader: string): PollRecord {
  const poll = message.poll!;
  const mine = poll.votes.get(reader) ?? [];
  const over = pollIsOver(world, message);
  // The author gets the tallies at once, but `correct` and `explanation` wait for a vote or the
  // end of the poll, even for them. For others a withheld tally is null, which differs from 0
  // votes.
  const author = message.sender === reader;
  const answered = over || mine.length > 0;
  // Counts voters per option. With votes a: [1, 2] and b: [2], option 1 gets 1 and option 2 gets 2
  // while `total` is 2, so in a multiple poll the tallies can add up to more than `total`.
  const count = (id: number) => [...poll.votes.values()].filter((v) => v.includes(id)).length;
  return {
    options: poll.options.map(({ id, text }) => ({
      id,
      text,
      votes: answered || author ? count(id) : null,
    })),
    total: poll.votes.size,
    multiple: poll.multiple,
    quiz: poll.quiz,
    anonymous: poll.anonymous,
    closes_at: poll.closesAt,
    closed: over,
    my_votes: mine,
    correct: answered ? poll.correct : null,
    explanation: answered ? poll.explanation : '',
    revealed: author,
    can_close: !over && (author || isTeam(chat.members.get(reader))),
  };
}

/**
 * These fields pass through `withoutOff` in `messageFor`, so they can be missing from the result
 * and have to be optional in its type.
 */
type LeftOut = 'media' | 'reply_to' | 'reply_preview' | 'edited_at';
export type MessageView = Omit<MessageRecord, LeftOut> &
  Partial<Pick<MessageRecord, LeftOut>> & { seq: number };

/** A message as one member gets it. */
export function messageFor(
  world: World,
  chat: Chat,
  message: Message,
  reader: string,
): MessageView {
  const member = chat.members.get(reader);
  const readable = !message.hidden || isTeam(member);
  // The target can be missing even when `replyTo` is set; `reply_to` is then still sent, without a
  // preview.
  const target = message.replyTo === null ? undefined : findMessage(chat, message.replyTo);
  const kind = message.mentions.get(reader);
  const isPrivate = isPrivateSeq(message.seq);
  return {
    id: message.id,
    seq: message.seq,
    rev: message.rev,
    kind: message.kind,
    text: readable ? message.text : '',
    ...(readable && message.ents?.length && { ents: message.ents }),
    sender: senderFor(world, chat, message.sender, message.anonymous, reader),
    ...withoutOff({
      media: readable && message.media,
      reply_to: message.replyTo,
      edited_at: message.editedAt,
      reply_preview: target &&
        sees(chat, member, target) && {
          name: shownName(senderFor(world, chat, target.sender, target.anonymous, reader)),
          text: target.hidden && !isTeam(member) ? '' : target.text,
          kind: target.kind,
        },
    }),
    ...(message.fwd && { fwd: message.fwd }),
    reactions: message.reactions,
    ...(message.poll && readable && { poll: pollFor(world, chat, message, reader) }),
    ...(message.signal &&
      readable && {
        signal: {
          be: false,
          ...message.signal,
          can_update: message.sender === reader || isTeam(member),
        },
      }),
    created_at: message.createdAt,
    ...(message.hidden && { hidden: true }),
    ...(isPrivate && { private: true, private_thread: message.thread }),
    ...(message.askBot && { ask_bot: true }),
    mentions_me: kind !== undefined,
    ...(kind && { mention_kind: kind, mention_read: !member?.mentions.has(message.seq) }),
  };
}
