/*
 * Carries a chat message through its life: stored, announced, rewritten, pinned and removed.
 * `store` numbers a draft and records its mentions, and `post` then sends out the notices.
 * `rewrite` and `remove` alter the stored message in place, recount its mentions and finish with
 * `changed`. Members get short events for their account, while those with the chat open get the
 * message itself; `sees` decides for each account whether it may have either.
 */
import type { MessageKind } from '../src/lib/records';
import { isPrivateStaff, sees } from './access';
import { previewText } from './texts';
import { messageFor, senderFor, shownName } from './views';
import {
  type Chat,
  findMessage,
  isPrivateSeq,
  lastMessage,
  type Message,
  PRIVATE_START,
  type World,
} from './world';

/**
 * What a caller may set. `store` works out `seq`, `rev`, `changedAt` and the mentions itself, and
 * fills omitted fields with defaults.
 */
export interface Draft extends Partial<
  Pick<
    Message,
    | 'id'
    | 'text'
    | 'ents'
    | 'media'
    | 'replyTo'
    | 'fwd'
    | 'poll'
    | 'signal'
    | 'anonymous'
    | 'thread'
    | 'askBot'
    | 'createdAt'
    | 'reactions'
    | 'hidden'
  >
> {
  sender: string;
  kind?: MessageKind;
}

const HANDLE = /(?<![A-Za-z0-9_])@([A-Za-z][A-Za-z0-9_]{3,31})/g;

/** The accounts that a message mentions, by name or by replying to them. */
function mentionsIn(
  world: World,
  chat: Chat,
  message: Pick<Message, 'text' | 'replyTo' | 'sender' | 'kind'>,
) {
  const found: Message['mentions'] = new Map();
  if (message.kind === 'system' || message.kind === 'deleted') return found;
  const handles = new Set<string>();
  if (message.text.includes('@'))
    for (const [, handle] of message.text.matchAll(HANDLE)) handles.add(handle!.toLowerCase());
  // Handles were lower-cased above but usernames are compared as stored, so a username with
  // capitals would never match. Only members of the chat are found.
  if (handles.size > 0)
    for (const id of chat.members.keys())
      if (handles.has(world.accounts.get(id)?.username ?? '')) found.set(id, 'mention');
  // Runs after the handles so that `reply` replaces `mention` for somebody who is both named and
  // replied to.
  const target = message.replyTo === null ? undefined : findMessage(chat, message.replyTo);
  if (target && target.kind !== 'system' && chat.members.has(target.sender))
    found.set(target.sender, 'reply');
  // Last, so that naming or answering oneself leaves no mention.
  found.delete(message.sender);
  return found;
}

/** Stores a message without notifying anybody, as for the lively world's history. */
export function store(world: World, chat: Chat, draft: Draft): Message {
  const isPrivate = draft.thread !== undefined;
  const row = isPrivate ? chat.privateMessages : chat.messages;
  // Numbers come from the row's length, so a row must never lose an entry, or a number would be
  // given twice. This is why `remove` blanks a message in place. Public numbers start at 1,
  // private ones at `PRIVATE_START`.
  const seq = isPrivate ? PRIVATE_START + row.length : row.length + 1;
  // Times never decrease within a chat, since the app orders by them. A private and a public
  // message never share a time: nothing else tells which came first.
  const others = isPrivate ? chat.messages : chat.privateMessages;
  // If the other row ends at 1000 and the clock also says 1000, this message gets 1001.
  const now = Math.max(world.now(), (others.at(-1)?.createdAt ?? -1) + 1);
  // A draft's own time replaces `now` but can't go below the row's last: 500 after 800 is stored
  // as 800.
  const createdAt = Math.max(draft.createdAt ?? now, row.at(-1)?.createdAt ?? 0);
  const message: Message = {
    id: draft.id ?? `s_${chat.id}_${seq}`,
    seq,
    rev: 1,
    kind: draft.kind ?? 'text',
    text: draft.text ?? '',
    ents: draft.ents,
    sender: draft.sender,
    anonymous: draft.anonymous ?? false,
    media: draft.media ?? null,
    replyTo: draft.replyTo ?? null,
    fwd: draft.fwd,
    reactions: draft.reactions ?? {},
    poll: draft.poll,
    signal: draft.signal,
    createdAt,
    editedAt: null,
    changedAt: createdAt,
    hidden: draft.hidden ?? false,
    thread: draft.thread,
    askBot: draft.askBot,
    mentions: new Map(),
  };
  message.mentions = mentionsIn(world, chat, message);
  row.push(message);
  if (message.poll?.closesAt) chat.endingPolls.add(message);
  // The sender is part of the key, so two accounts may use the same message id without colliding.
  chat.byClientId.set(`${message.sender}/${message.id}`, message);
  // Members keep marks for public messages only; `recountMentions` skips private ones to match.
  if (!isPrivate) for (const id of message.mentions.keys()) chat.members.get(id)?.mentions.add(seq);
  return message;
}

/** Stores a message and notifies everybody who may see it. */
export function post(world: World, chat: Chat, draft: Draft): Message {
  const message = store(world, chat, draft);
  announce(world, chat, message);
  return message;
}

function announce(world: World, chat: Chat, message: Message) {
  // Members who may see a private message learn only that the chat has one; the event has no
  // preview or sender.
  const isPrivate = isPrivateSeq(message.seq);
  for (const [account, member] of chat.members) {
    if (!sees(chat, member, message)) continue;
    if (isPrivate) {
      world.hub.toAccount(account, { type: 'private_message', chat_id: chat.id });
      continue;
    }
    // Worked out for each reader, since the name and id shown for an anonymous sender can depend
    // on who is looking.
    const sender = senderFor(world, chat, message.sender, message.anonymous, account);
    world.hub.toAccount(account, {
      type: 'chat',
      chat_id: chat.id,
      seq: message.seq,
      rev: message.rev,
      preview: previewText(message),
      sender: shownName(sender),
      sender_id: sender.id,
      at: message.createdAt,
      unread_mention: member.mentions.has(message.seq),
    });
  }
  tellChat(world, chat, message, 'msg');
}

function tellChat(world: World, chat: Chat, message: Message, type: 'msg' | 'update') {
  world.hub.inChat(chat.id, (account) =>
    sees(chat, chat.members.get(account), message)
      ? { type, message: messageFor(world, chat, message, account) }
      : null,
  );
}

/** Call it after any change to a stored message: updates `rev`, the change feed and the sockets. */
export function changed(world: World, chat: Chat, message: Message) {
  message.rev += 1;
  message.changedAt = world.now();
  chat.changes.push(message.seq);
  // Keeps the newest `feedLength` entries. `dropped` grows by what is cut, so `dropped` plus the
  // length still rises by one per change: with a limit of 3, a fourth entry cuts one and adds 1 to
  // `dropped`.
  const over = chat.changes.length - world.options.feedLength;
  if (over > 0) {
    chat.changes.splice(0, over);
    chat.dropped += over;
  }
  tellChat(world, chat, message, 'update');
  // The previews sent below are for the chat's last message, so a change to an older one ends
  // here.
  if (message !== lastMessage(chat)) return;
  for (const [account, member] of chat.members) {
    if (!sees(chat, member, message)) continue;
    world.hub.toAccount(account, {
      type: 'chat_preview',
      chat_id: chat.id,
      seq: message.seq,
      rev: message.rev,
      preview: previewText(message),
      sender: shownName(senderFor(world, chat, message.sender, message.anonymous, account)),
    });
  }
}

/** Updates the mentions after a message's text has changed. */
function recountMentions(world: World, chat: Chat, message: Message) {
  if (isPrivateSeq(message.seq)) return;
  const before = message.mentions;
  message.mentions = mentionsIn(world, chat, message);
  for (const [id, member] of chat.members) {
    // Compares presence only: a switch from `mention` to `reply` sends nothing, and only members
    // who gained or lost the mention are told.
    if (before.has(id) === message.mentions.has(id)) continue;
    if (message.mentions.has(id)) member.mentions.add(message.seq);
    else member.mentions.delete(message.seq);
    world.hub.toAccount(id, { type: 'mentions_changed', chat_id: chat.id });
  }
}

/** Tells everybody who has the chat open to fetch its record again. */
export function chatChanged(world: World, chat: Chat) {
  world.hub.inChat(chat.id, () => ({ type: 'chat_changed' }));
}

/** Notifies a member of a new role or new rights, even if the chat isn't open. */
export function rightsChanged(world: World, chat: Chat, account: string) {
  chatChanged(world, chat);
  world.hub.toAccount(account, { type: 'joined' });
}

/** Replaces a message's text with its author's new one. */
export function rewrite(
  world: World,
  chat: Chat,
  message: Message,
  { text, ents }: Pick<Message, 'text' | 'ents'>,
) {
  message.text = text;
  message.ents = ents;
  message.editedAt = world.now();
  // Must come before `changed`, which sends the message out.
  recountMentions(world, chat, message);
  changed(world, chat, message);
}

export function remove(world: World, chat: Chat, message: Message) {
  // Set before `recountMentions`, which finds no mentions in a deleted message and so clears the
  // members' marks.
  message.kind = 'deleted';
  message.text = '';
  message.ents = undefined;
  message.media = null;
  message.poll = undefined;
  message.signal = undefined;
  message.fwd = undefined;
  message.reactions = {};
  message.hidden = false;
  if (chat.pins.includes(message.seq)) setPins(world, chat, without(chat.pins, message.seq));
  recountMentions(world, chat, message);
  changed(world, chat, message);
}

export const without = <T>(items: T[], item: T) => items.filter((other) => other !== item);

export function setPins(world: World, chat: Chat, pins: number[]) {
  // Everybody's pins are replaced at once, but each account is sent only those it may see, so
  // lists can differ between readers.
  chat.pins = pins;
  world.hub.inChat(chat.id, (account) => ({ type: 'pins', pins: pinsFor(chat, account) }));
}

export function pinsFor(chat: Chat, account: string): number[] {
  const member = chat.members.get(account);
  return chat.pins.filter((seq) => {
    const message = findMessage(chat, seq);
    return message !== undefined && sees(chat, member, message);
  });
}

export const reviewers = (chat: Chat) =>
  [...chat.members.values()].filter((member) => isPrivateStaff(chat, member));
