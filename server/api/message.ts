/*
 * Sends, edits, deletes, pins, hides, forwards and finds the messages of a chat. A new message
 * passes a fixed row of checks before anything changes: a repeat is answered first, then come the
 * form of the media and the reply, the rights of the member and the private thread. Text goes
 * through asAllowed before it is stored, whether it is sent, edited or forwarded. Changes to
 * public messages are logged, while private ones stay out of the log because not all of the team
 * may read them.
 */
import type { MessageMediaRecord } from '../../src/lib/records';
import {
  canPost,
  demand,
  entered,
  isLocked,
  isPrivateStaff,
  isTeam,
  isTheirs,
  reached,
  sees,
} from '../access';
import {
  anything,
  flag,
  list,
  maybe,
  number,
  one,
  orNull,
  type Read,
  record,
  text,
  whole,
} from '../checks';
import { changed, post, remove, rewrite, setPins, without } from '../posting';
import { admit } from '../protection';
import { type Call, mistake, refuse, route } from '../router';
import { messageFor } from '../views';
import {
  type Chat,
  findMessage,
  isPrivateSeq,
  type Member,
  type Message,
  type World,
} from '../world';
import { asAllowed, LINK } from './filter';
import { logged } from './log';
import { keepOpen } from './support';

/**
 * Marks on stretches of the text: "o" is where one starts and "l" how long it is. The limits here
 * don't know the text, so send compares the two with its length.
 */
const ents = maybe(
  list(record({ o: whole(0, 20_000), l: whole(1, 100), e: text(2, 40, /^[a-z0-9_]+$/) }), 1, 100),
);
/**
 * What an app may send itself. Kinds such as "system", "poll" and "deleted" also occur in messages
 * but are refused here.
 */
const KINDS = ['text', 'image', 'video', 'voice', 'file', 'gif', 'sticker', 'lesson'] as const;
type SentKind = (typeof KINDS)[number];

/** What the app sends in `media`, by kind. Keys are checked against the stored files. */
const size = { w: number(0, 20_000), h: number(0, 20_000) };
const stored = { key: text(1, 200), size: maybe(whole(0)) };
/**
 * Each reader throws when the given value doesn't fit, which readMedia turns into an answer. GIFs
 * and stickers have a URL and no key, so send looks for no stored file for them.
 */
const MEDIA = {
  image: record({ ...stored, ...size, tkey: maybe(text(1, 200)) }),
  video: record({
    ...stored,
    w: maybe(size.w),
    h: maybe(size.h),
    tkey: maybe(text(1, 200)),
    duration: maybe(number(0, 100_000)),
    video_state: maybe(one('processing', 'ready', 'original')),
  }),
  voice: record({
    ...stored,
    duration: number(0, 10_000),
    waveform: maybe(list(number(0, 1), 0, 200)),
  }),
  file: record({ ...stored, name: text(1, 300), mime: text(1, 200) }),
  gif: record({ url: text(1, 2000), ...size, gid: text(1, 200) }),
  sticker: record({ url: text(1, 2000), ...size, gid: text(1, 200) }),
  lesson: record({ key: one(''), lesson_id: text(1, 80), t: whole(0), title: text(0, 200) }),
};

/**
 * The team and support chats are exempt; for others the chat's "links" permission decides.
 */
function checkLinks(chat: Chat, member: Member, body: string) {
  if (isTeam(member) || chat.support || chat.memberPerms.links) return;
  if (body.search(LINK) >= 0) refuse(403, 'links_not_allowed');
}

/** Refuses the call if the member may not write this here. */
export function checkRight(world: World, chat: Chat, member: Member, kind: string, body: string) {
  const now = world.now();
  // The same test as the next line, with its own code, so that the app can tell a closed support
  // chat from a channel where only admins write.
  if (chat.support && !canPost(world, chat, member)) refuse(403, 'support_closed');
  if (!canPost(world, chat, member)) refuse(403, 'channel_admins_only');
  // Stands before the exemption of the team, so an admin who is muted can't write either.
  if (!chat.support && member.silencedUntil > now) refuse(403, 'muted_by_admin');
  if (isTeam(member) || chat.support) return;
  // A lesson counts as text. All other kinds need the "media" permission.
  const right = ['text', 'lesson'].includes(kind) ? 'text' : 'media';
  if (!chat.memberPerms[right]) refuse(403, `members_cannot_${right}`);
  checkLinks(chat, member, body);
  // With a slow mode of 30 seconds and a last message 12.5 seconds ago, 17.5 seconds remain. They
  // are rounded up to 18, so that a retry after that time isn't too early.
  const wait = member.lastSentAt + chat.slowMode * 1000 - now;
  if (wait > 0) refuse(429, 'slow_mode', Math.ceil(wait / 1000));
}

/** The member whose private thread a new message belongs to; undefined for a public one. */
function threadOf(
  chat: Chat,
  member: Member,
  body: { private?: true; private_thread?: string; reply_to?: number | null },
): string | undefined {
  const target = typeof body.reply_to === 'number' ? findMessage(chat, body.reply_to) : undefined;
  if (!body.private) {
    if (target && isPrivateSeq(target.seq)) mistake('a reply to a private message is private');
    if (body.private_thread !== undefined) mistake('"private_thread" without "private"');
    return undefined;
  }
  if (chat.support || chat.parent !== null || chat.kind === 'dm')
    refuse(403, 'private_not_allowed');
  if (!chat.privateMsg) refuse(403, 'private_msg_disabled');
  // Someone outside the private staff can write in their own thread and in no other, so naming it
  // is optional.
  if (!isPrivateStaff(chat, member)) {
    if (body.private_thread !== undefined && body.private_thread !== member.account)
      refuse(403, 'private_thread_forbidden');
    return member.account;
  }
  // Staff must say whose thread they mean: by name, by replying to a message in that thread, or by
  // replying to a public message, whose sender then gets the thread.
  const thread = body.private_thread ?? target?.thread ?? target?.sender;
  // A thread belongs to someone outside the private staff. A reply by staff to a colleague's
  // public message ends here.
  if (thread === undefined || isPrivateStaff(chat, chat.members.get(thread)))
    return refuse(400, 'private_thread_required');
  return thread;
}

const sending = {
  id: text(1, 64, /^[A-Za-z0-9_-]+$/),
  kind: one(...KINDS),
  text: maybe(text(0, 8000)),
  media: anything,
  reply_to: maybe(orNull(whole(1))),
  private: maybe(one(true)),
  private_thread: maybe(text(3, 40)),
  ask_bot: maybe(one(true)),
  ents,
};

function send(call: Call<'/chats/:id/messages', object, Read<typeof sending>>) {
  const { world, me, at, body } = call;
  const { chat, member } = entered(world, at.id, me);
  // The app repeats a message with the same id if the answer was lost. This comes before the other
  // checks, because the first attempt has started the slow mode and the repeat would be refused.
  // The key includes the account, so equal ids of two people don't clash.
  const before = chat.byClientId.get(`${me}/${body.id}`);
  if (before) return { message: messageFor(world, chat, before, me) };
  admit(call, chat, member);
  const { kind } = body;
  const written = body.text ?? '';
  let media: MessageMediaRecord | null = null;
  if (kind === 'text') {
    if (body.media) mistake('a text has no media');
    if (written.trim() === '') refuse(400, 'empty');
  } else {
    media = readMedia(kind, body.media);
    // The file must have been uploaded for this chat. A key from another chat is answered like one
    // that no longer exists.
    if (media.key && world.files.get(media.key)?.chat !== chat.id) refuse(410, 'media_gone');
  }
  const target = body.reply_to ? findMessage(chat, body.reply_to) : undefined;
  if (body.reply_to && !target) mistake(`"reply_to": no message ${body.reply_to}`);
  // In a text of 5 characters, a mark at 3 of length 2 just fits, and one at 4 of length 2 is
  // refused.
  for (const { o, l } of body.ents ?? [])
    if (o + l > written.length) mistake('"ents" beyond the text');
  checkRight(world, chat, member, kind, written);
  const thread = threadOf(chat, member, body);
  if (body.ask_bot && thread !== undefined) mistake('"ask_bot" in a private message');
  const allowed = asAllowed(world, chat, member, { text: written, ents: body.ents });
  const { videoMs } = world.options;
  // Whatever state the app sent is replaced: the server decides whether the video still has to be
  // processed.
  if (kind === 'video') media = { ...media, video_state: videoMs > 0 ? 'processing' : 'ready' };
  // Set after the checks above, so a refused message doesn't start the wait of the slow mode.
  member.lastSentAt = world.now();
  const message = post(world, chat, {
    id: body.id,
    kind,
    ...allowed,
    sender: me,
    anonymous: member.anonymous,
    media,
    // If the user cleared the target on another device, the message is sent without the reply.
    replyTo: target && sees(chat, member, target) ? target.seq : null,
    thread,
    askBot: body.ask_bot,
  });
  // Notes when the video will be ready, which is the moment its "processing" state should end.
  if (kind === 'video' && videoMs > 0) chat.preparing.set(message, world.now() + videoMs);
  keepOpen(world, chat, me);
  return { message: messageFor(world, chat, message, me) };
}

/**
 * Checks the media by its kind and names the kind in the answer if something is wrong with it.
 */
function readMedia(kind: Exclude<SentKind, 'text'>, given: unknown): MessageMediaRecord {
  try {
    return MEDIA[kind](given);
  } catch (error) {
    return mistake(`"media" of kind "${kind}": expected ${(error as Error).message}`);
  }
}

/** Private messages aren't logged: not all of the team may read them. */
function logDeletion(world: World, chat: Chat, member: Member, message: Message) {
  // The entry holds the deleted text, so this has to run before the message is removed.
  const { seq, kind, text: written, sender, anonymous } = message;
  if (isPrivateSeq(seq)) return;
  // Takes the anonymity from the message, not from the member, who may have changed it since.
  const author = { account: sender, anonymous };
  const detail = { seq, kind, ...(written !== '' && { text: written }) };
  if (isTheirs(member, message)) logged(world, chat, author, 'delete_own', { detail });
  else logged(world, chat, member, 'delete', { target: author, detail });
}

/** Hides all that has been written so far from one member. */
export function clearHistory(world: World, chat: Chat, member: Member) {
  // The messages stay for everyone else. With 40 messages "cleared" becomes 40, and search then
  // skips everything up to number 40. Unread messages and mentions go too, since they would point
  // to what is no longer shown.
  member.cleared = chat.messages.length;
  member.clearedAt = world.now();
  member.lastRead = member.cleared;
  member.mentions.clear();
}

export const messageRoutes = [
  route('POST', '/chats/:id/messages', { body: sending }, send),

  route(
    'PATCH',
    '/chats/:id/messages/:seq',
    { body: { text: text(0, 8000), ents } },
    ({ world, me, at, body }) => {
      const { chat, member, message } = reached(world, at.id, at.seq, me);
      if (!isTheirs(member, message)) refuse(403, 'forbidden');
      if (message.kind === 'poll') refuse(400, 'poll_not_editable');
      if (['deleted', 'system', 'signal', 'gif', 'sticker'].includes(message.kind))
        refuse(400, 'kind_not_allowed');
      if (message.kind === 'text' && body.text.trim() === '') refuse(400, 'empty');
      if (chat.support && !canPost(world, chat, member)) refuse(403, 'support_closed');
      const { seq, text: before, anonymous } = message;
      // Links are checked when the text has changed. A message with an old link can still get new
      // marks after links were forbidden.
      if (body.text !== before) checkLinks(chat, member, body.text);
      const { hidden, ...left } = asAllowed(world, chat, member, body);
      // An edit can hide a message but never show it again; otherwise editing would undo what the
      // team has hidden.
      message.hidden ||= hidden;
      rewrite(world, chat, message, left);
      if (!isPrivateSeq(seq) && before !== body.text)
        logged(world, chat, { account: me, anonymous }, 'edit', {
          detail: { seq, before, after: body.text },
        });
      return { message: messageFor(world, chat, message, me) };
    },
  ),

  route('DELETE', '/chats/:id/messages/:seq', {}, ({ world, me, at }) => {
    const { chat, member, message } = reached(world, at.id, at.seq, me);
    // In the chat of saved messages everything may be deleted; elsewhere other people's messages
    // need the right to delete.
    if (!isTheirs(member, message) && chat.kind !== 'saved') demand(member, 'delete');
    // Deleting again returns the message as it is, without a second entry in the log.
    if (message.kind !== 'deleted') {
      logDeletion(world, chat, member, message);
      remove(world, chat, message);
    }
    return { message: messageFor(world, chat, message, me) };
  }),

  route(
    'POST',
    '/chats/:id/messages/:seq/pin',
    { body: { pinned: flag } },
    ({ world, me, at, body }) => {
      const { chat, member, message } = reached(world, at.id, at.seq, me);
      if (chat.kind !== 'saved' && chat.kind !== 'dm') demand(member, 'pin');
      if (message.kind === 'deleted') refuse(404, 'message_not_found');
      // The message is taken out before it is added, so it can't be pinned twice. Pinning 7 again
      // in 3, 7, 9 gives 3, 9, 7.
      const others = without(chat.pins, message.seq);
      setPins(world, chat, body.pinned ? [...others, message.seq] : others);
      const { seq } = message;
      if (!isPrivateSeq(seq))
        logged(world, chat, member, body.pinned ? 'pin' : 'unpin', { detail: { seq } });
      return { pins: chat.pins };
    },
  ),

  route(
    'POST',
    '/chats/:id/messages/:seq/visibility',
    { body: { hidden: flag } },
    ({ world, me, at, body }) => {
      const { chat, member, message } = reached(world, at.id, at.seq, me);
      demand(member, 'hide');
      if (isTeam(chat.members.get(message.sender))) refuse(403, 'staff_cannot_hide');
      // Without a change nothing is sent to the others in the chat.
      if (message.hidden !== body.hidden) {
        message.hidden = body.hidden;
        changed(world, chat, message);
      }
      return { message: messageFor(world, chat, message, me) };
    },
  ),

  route('POST', '/chats/:id/clear', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    clearHistory(world, chat, member);
    return { cleared_seq: member.cleared };
  }),

  route(
    'POST',
    '/chats/:id/forward',
    { body: { from: text(1, 64), seq: whole(1) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      // Looks the message up as the caller, who must be able to reach it in its own chat.
      const origin = reached(world, body.from, String(body.seq), me);
      const { kind, text: written, ents: emoji, media } = origin.message;
      if (['deleted', 'system', 'poll'].includes(kind)) refuse(400, 'forward_kind');
      // What is private, locked or from support must not leave its chat.
      if (isPrivateSeq(body.seq) || isLocked(origin.chat, origin.member) || origin.chat.support)
        refuse(403, 'forward_not_allowed');
      // The rights are those of the chat that receives the message, with its mutes, permissions
      // and slow mode.
      checkRight(world, chat, member, kind, written);
      // The source is named as the caller sees it, so forwarding doesn't reveal an anonymous
      // sender. If the message was itself forwarded, its first source is kept.
      const view = messageFor(world, origin.chat, origin.message, me);
      post(world, chat, {
        kind,
        ...asAllowed(world, chat, member, { text: written, ents: emoji }),
        media,
        signal: origin.message.signal,
        sender: me,
        anonymous: member.anonymous,
        fwd: origin.message.fwd ?? {
          name: view.sender.name,
          ...(origin.chat.kind !== 'saved' && { chat: origin.chat.title }),
        },
      });
    },
  ),

  route('GET', '/chats/:id/search', { query: { q: text(2, 200) } }, ({ world, me, at, query }) => {
    const { chat, member } = entered(world, at.id, me);
    const wanted = query.q.toLowerCase();
    // Leaves out what the member has cleared and what is hidden, also for the team. Of the
    // matches, the last 50 are returned, newest first.
    const found = chat.messages.filter(
      (message) =>
        message.seq > member.cleared &&
        !message.hidden &&
        message.text.toLowerCase().includes(wanted),
    );
    return {
      messages: found
        .slice(-50)
        .reverse()
        .map((message) => messageFor(world, chat, message, me)),
    };
  }),
];
