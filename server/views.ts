/*
 * Turns stored accounts, chats and messages into the records that one particular reader gets.
 * messageFor and chatFor look up the reader's membership first and shape the rest by it: the role
 * decides about hidden content and permissions, and anonymous senders pass through identityFor,
 * which gives the real account id only to the sender. Smaller functions such as sees, canPost and
 * pollIsOver hold the rules that these two draw on. Due times are compared with world.now(), so a
 * result can change without any change to the data.
 */
import { createHash } from 'node:crypto';
import type {
  BrandReference,
  ChatRecord,
  MeRecord,
  MessageRecord,
  PollRecord,
  SenderRecord,
} from '../src/lib/records';
import { previewText, TEXTS } from './texts';
import {
  type Account,
  type Brand,
  type Chat,
  isPrivateSeq,
  type Member,
  type Message,
  type Permission,
  type World,
} from './world';

/**
 * Carries the email and platform_admin, which senderFor leaves out of what readers learn about a
 * sender.
 */
export const meRecord = (world: World, account: Account): MeRecord => ({
  id: account.id,
  name: account.name,
  username: account.username,
  email: account.email,
  avatar: world.picture(account.avatar),
  bio: account.bio,
  platform_admin: account.platformAdmin,
  discoverable: account.discoverable,
});

export const isStaff = (member?: Member) => member?.role === 'owner' || member?.role === 'admin';
/**
 * Permissions count only together with a staff role: a plain member whose perms include 'post'
 * still gets false. The role test also guarantees that member is defined for the `!`.
 */
export const may = (member: Member | undefined, permission: Permission) =>
  isStaff(member) && member!.perms.includes(permission);

/** Sees every private message of the chat. */
export const isPrivateStaff = (chat: Chat, member?: Member) =>
  member?.role === 'owner' || (member?.role === 'admin' && chat.privateTo === 'staff');

/** Whether a member may see a message at all; what is inside may still be hidden. */
export function sees(chat: Chat, member: Member | undefined, message: Message): boolean {
  if (!member) return false;
  // `cleared` is the last seq taken from the member's view: with 40, message 41 is the first one
  // shown. Private messages have seqs of their own kind, so they are compared by time with
  // clearedAt instead.
  if (!isPrivateSeq(message.seq)) return message.seq > member.cleared;
  if (message.createdAt <= member.clearedAt) return false;
  // Members who aren't private staff see only their own thread, which is named by the account of
  // the member it belongs to.
  return isPrivateStaff(chat, member) || message.thread === member.account;
}

/** Nobody can tell the account from it, and it stays the same within one chat. */
const anonymousId = (chat: Chat, account: string) =>
  `anon_${createHash('sha256').update(`${chat.id}:${account}`).digest('hex').slice(0, 12)}`;
/**
 * Skips the 5 characters of "anon_" and reads 6 hex digits: 00ffff is 65535, which leaves 2535
 * after % 9000 and becomes 3535. The number lies between 1000 and 9999, so two accounts in a chat
 * can share an alias.
 */
const alias = (chat: Chat, account: string) =>
  `عضو ${(parseInt(anonymousId(chat, account).slice(5, 11), 16) % 9000) + 1000}`;

export function identityFor(chat: Chat, account: string, reader: string) {
  const name = alias(chat, account);
  // Readers get their real id for themselves, so they can be matched with their own messages,
  // while the name stays the alias even for them.
  return { id: account === reader ? account : anonymousId(chat, account), name, alias: name };
}

export function senderFor(
  world: World,
  chat: Chat,
  sender: string,
  anonymous: boolean,
  reader: string,
): SenderRecord {
  // Title and role are set to those of a plain member, since a real title or 'admin' would narrow
  // down who wrote the message.
  if (anonymous)
    return { ...identityFor(chat, sender, reader), title: '', role: 'member', anon: true };
  const member = chat.members.get(sender);
  const account = world.accounts.get(sender);
  // A sender who has left the chat has no membership any more and appears as a plain member
  // without a title; the name still comes from the account.
  return {
    id: sender,
    name: !account || account.deleted ? TEXTS.deletedAccount : account.name,
    title: member?.title ?? '',
    role: member?.role ?? 'member',
  };
}

export const shownName = (sender: SenderRecord) => sender.title || sender.name;

export function pollIsOver(world: World, message: Message): boolean {
  const poll = message.poll;
  // The time counts as well as the flag, because tick sets `closed` only when it next runs after
  // closesAt. A poll with a null closesAt ends only through the flag.
  return !!poll && (poll.closed || (poll.closesAt !== null && poll.closesAt <= world.now()));
}

function pollFor(world: World, chat: Chat, message: Message, reader: string): PollRecord {
  const poll = message.poll!;
  const mine = poll.votes.get(reader) ?? [];
  const over = pollIsOver(world, message);
  const author = message.sender === reader;
  // Votes stay null, which differs from 0, until the reader has voted or the poll is over. The
  // author gets the counts earlier, yet the correct answer and the explanation depend on
  // `answered` alone.
  const answered = over || mine.length > 0;
  // Counts the voters of one option. With multiple choice the counts can add up to more than
  // `total`: two voters who both pick A and B give 2 and 2, with a total of 2.
  const count = (id: string) => [...poll.votes.values()].filter((v) => v.includes(id)).length;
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
    can_close: !over && (author || isStaff(chat.members.get(reader))),
  };
}

export function findMessage(chat: Chat, seq: number): Message | undefined {
  // An ordinary seq is also a position: seq 1 sits at index 0. Taking a message out of the array
  // would shift all later ones, so a deleted message has to keep its place.
  return isPrivateSeq(seq)
    ? chat.privateMessages.find((message) => message.seq === seq)
    : chat.messages[seq - 1];
}

/** A message as one member gets it. */
export function messageFor(
  world: World,
  chat: Chat,
  message: Message,
  reader: string,
): MessageRecord {
  const member = chat.members.get(reader);
  // Staff still get the content of a hidden message. Others get the record with empty text, null
  // media and no ents, poll or signal.
  const readable = !message.hidden || isStaff(member);
  const target = message.replyTo === null ? undefined : findMessage(chat, message.replyTo);
  // The message's `mentions` says how the reader was mentioned. The member's own `mentions` holds
  // the seqs that are still unread, so a seq missing there means read.
  const kind = message.mentions.get(reader);
  const isPrivate = isPrivateSeq(message.seq);
  // Spreading false, 0 or undefined adds nothing, so optional keys are absent rather than null. A
  // quoted message goes through sees separately, because a reply can point to one that the reader
  // has cleared or may not read; reply_preview is then null, while reply_to keeps the seq.
  return {
    id: message.id,
    seq: message.seq,
    rev: message.rev,
    kind: message.kind,
    text: readable ? message.text : '',
    ...(readable && message.ents?.length && { ents: message.ents }),
    sender: senderFor(world, chat, message.sender, message.anonymous, reader),
    media: readable ? message.media : null,
    reply_to: message.replyTo,
    reply_preview:
      target && sees(chat, member, target)
        ? {
            name: shownName(senderFor(world, chat, target.sender, target.anonymous, reader)),
            text: target.hidden && !isStaff(member) ? '' : target.text,
            kind: target.kind,
          }
        : null,
    ...(message.fwd && { fwd: message.fwd }),
    reactions: message.reactions,
    ...(message.poll && readable && { poll: pollFor(world, chat, message, reader) }),
    ...(message.signal &&
      readable && {
        signal: {
          be: false,
          ...message.signal,
          can_update: message.sender === reader || isStaff(member),
        },
      }),
    created_at: message.createdAt,
    edited_at: message.editedAt,
    ...(message.hidden && { hidden: true }),
    ...(isPrivate && { private: true, private_thread: message.thread }),
    ...(message.askBot && { ask_bot: true }),
    mentions_me: kind !== undefined,
    ...(kind && { mention_kind: kind, mention_read: !member?.mentions.has(message.seq) }),
  };
}

export const brandRecord = (world: World, brand: Brand): BrandReference => ({
  id: brand.id,
  name: brand.name,
  handle: brand.handle,
  avatar: world.picture(brand.avatar),
  verified: brand.verified,
});

/**
 * Null both for a chat without a brand and for an id that has no entry in world.brands.
 */
export function brandOf(world: World, chat: Chat): BrandReference | null {
  const brand = chat.brand === null ? undefined : world.brands.get(chat.brand);
  return brand ? brandRecord(world, brand) : null;
}

export const lastMessage = (chat: Chat) => chat.messages.at(-1);

export function supportIsOpen(world: World, chat: Chat): boolean {
  // At closesAt exactly, the conversation already counts as closed.
  return !!chat.support && !chat.support.closed && chat.support.closesAt > world.now();
}

export function canPost(world: World, chat: Chat, member?: Member): boolean {
  if (!member) return false;
  // In a support chat only its being open decides, for both sides; format and permissions aren't
  // looked at.
  if (chat.support) return supportIsOpen(world, chat);
  // Channels need a staff member with the 'post' permission, except for 'saved' chats. Silencing
  // isn't weighed here; chatFor reports it separately as write_banned.
  return chat.format !== 'channel' || chat.kind === 'saved' || may(member, 'post');
}

export function canSignal(chat: Chat, member?: Member): boolean {
  if (!chat.signals || !member) return false;
  if (member.role === 'owner' || chat.signalsWho === 'everyone') return true;
  // An admin who isn't on the list may not post signals; the owner has already passed above.
  if (chat.signalsWho === 'list') return chat.signalPosters.includes(member.account);
  return chat.signalsWho === 'admins' && member.role === 'admin';
}

function previewFor(world: World, chat: Chat, reader: string) {
  const member = chat.members.get(reader);
  const last = lastMessage(chat);
  if (!member || !last) return { last_text: '', last_sender: '', preview_rev: null };
  // A cleared history empties the texts but keeps the rev. A null rev is left for readers outside
  // the chat and for chats without messages.
  if (last.seq <= member.cleared) return { last_text: '', last_sender: '', preview_rev: last.rev };
  return {
    last_text: previewText(last),
    last_sender: shownName(senderFor(world, chat, last.sender, last.anonymous, reader)),
    preview_rev: last.rev,
  };
}

/** A chat as one account gets it, member or not. */
export function chatFor(world: World, chat: Chat, reader: string): ChatRecord {
  const member = chat.members.get(reader);
  const now = world.now();
  const parent = chat.parent === null ? undefined : world.chats.get(chat.parent);
  const lastSeq = chat.messages.length;
  // A mute whose `until` has passed no longer counts, although `muted` is still set; without
  // `until` it has no end.
  const muted = !!member?.muted && !(member.mute?.until && member.mute.until <= now);
  const support = chat.support;
  // False outside direct chats and undefined when nobody else is in one. Both leave partner
  // undefined, so title and avatar fall back to the chat's own.
  const other = chat.kind === 'dm' && [...chat.members.keys()].find((id) => id !== reader);
  const partner = other ? world.accounts.get(other) : undefined;
  // The student is shown the coach, and any other reader the student.
  const peer =
    support && world.accounts.get(support[support.student === reader ? 'coach' : 'student']);
  // Readers outside the chat get a null role and zero counts. For members, 12 messages with
  // lastRead 9 give 3 unread, and Math.max keeps the number from going negative. A silencedUntil
  // of Infinity gives write_banned true with a null muted_until, as JSON has no number for it.
  return {
    id: chat.id,
    kind: chat.kind,
    format: chat.format,
    title: partner?.name ?? chat.title,
    role: member?.role ?? null,
    last_seq: member ? lastSeq : 0,
    last_read_seq: member?.lastRead ?? 0,
    cleared_seq: member?.cleared ?? 0,
    unread: member ? Math.max(0, lastSeq - member.lastRead) : 0,
    unread_mentions: member?.mentions.size ?? 0,
    last_at: lastMessage(chat)?.createdAt ?? member?.joinedAt ?? chat.createdAt,
    ...previewFor(world, chat, reader),
    muted,
    mute: member?.mute ?? null,
    notify_only: member?.notifyOnly ?? null,
    pinned: member?.pinned ?? false,
    member_count: chat.members.size + chat.furtherMembers,
    room: chat.room,
    private_chat: chat.privateChat,
    private_msg: chat.privateMsg,
    private_to: chat.privateTo,
    ...(parent && !support && { parent: { id: parent.id, title: parent.title } }),
    ...(chat.updatesChannel !== null && { updates_channel_id: chat.updatesChannel }),
    ...(support &&
      parent && {
        support: {
          status: supportIsOpen(world, chat) ? 'open' : 'closed',
          closes_at: support.closesAt,
          role: support.student === reader ? 'student' : 'coach',
          parent: { id: parent.id, title: parent.title },
          peer: {
            name: peer?.name ?? TEXTS.deletedAccount,
            avatar: world.picture(peer?.avatar ?? null),
          },
        },
      }),
    can_post: canPost(world, chat, member),
    about: chat.about,
    avatar: world.picture(partner ? partner.avatar : chat.avatar),
    handle: chat.handle,
    visibility: chat.visibility,
    official: chat.official,
    brand: brandOf(world, chat),
    academy_id: chat.academy,
    course: chat.course,
    parent_chat_id: chat.parent,
    created_by: chat.createdBy,
    // The list of permissions that the member holds.
    my_perms: (member?.perms ?? []) as unknown as ChatRecord['my_perms'],
    my_title: member?.title ?? '',
    can_signal: canSignal(chat, member),
    write_banned: !!member && member.silencedUntil > now,
    muted_until:
      member && member.silencedUntil > now && Number.isFinite(member.silencedUntil)
        ? member.silencedUntil
        : null,
    anonymous: member?.anonymous ?? false,
    member_perms: chat.memberPerms,
    slow_mode: chat.slowMode,
    hide_members: chat.hideMembers,
    auto_delete: chat.autoDelete,
    emoji_mode: chat.emojiMode,
    reactions: chat.reactions,
    no_screenshots: chat.noScreenshots,
    no_save: chat.noSave,
    locked_content: chat.lockedContent,
    join_form: chat.joinForm.questions.length > 0 || chat.joinForm.rules !== '',
    paid: chat.paid,
    access_mode: chat.accessMode,
    ads_on: chat.adsOn,
    signals: chat.signals,
    signals_who: chat.signalsWho,
  };
}
