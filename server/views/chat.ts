/*
 * Builds two kinds of chat record: the full one for a given reader in chatFor, and the short one
 * for lists in listedChat. Both use brandOf and memberCount, and both pass some of their fields
 * through withoutOff; chatFor first replaces several usual settings with null for it. Permissions
 * and locks come from the access functions, the preview line from previewText and senderFor. Some
 * flags go out as 1 or 0 and others as booleans, so check the field before changing its type.
 */
import { isDeepStrictEqual } from 'node:util';
import type { BrandReference, ChatRecord, ListedChatRecord } from '../../src/lib/records';
import type { Incomplete } from '../../src/lib/records/incomplete';
import { canPost, canSignal, isLocked, supportIsOpen } from '../access';
import { previewText, TEXTS } from '../texts';
import { type Brand, type Chat, lastMessage, USUAL_PERMISSIONS, type World } from '../world';
import { senderFor, shownName } from './sender';
import { withoutOff } from './without-off';

export const brandRecord = (world: World, brand: Brand): BrandReference => ({
  id: brand.id,
  name: brand.name,
  handle: brand.handle,
  avatar: world.picture(brand.avatar),
  verified: brand.verified,
});

export function brandOf(world: World, chat: Chat): BrandReference | null {
  const brand = chat.brand === null ? undefined : world.brands.get(chat.brand);
  // An id without an entry in world.brands gives null, as if the chat had no brand.
  return brand ? brandRecord(world, brand) : null;
}

function previewFor(world: World, chat: Chat, reader: string) {
  const member = chat.members.get(reader);
  const last = lastMessage(chat);
  if (!member || !last) return { last_text: '', last_sender: '', preview_rev: null };
  // The last message itself is part of the cleared history here: with 12 messages and `cleared` at
  // 12, both texts are empty while preview_rev still follows the message.
  if (last.seq <= member.cleared) return { last_text: '', last_sender: '', preview_rev: last.rev };
  return {
    last_text: previewText(last),
    last_sender: shownName(senderFor(world, chat, last.sender, last.anonymous, reader)),
    preview_rev: last.rev,
  };
}

/** A chat as one account gets it, member or not. */
export function chatFor(world: World, chat: Chat, reader: string): Incomplete<ChatRecord> {
  const member = chat.members.get(reader);
  const now = world.now();
  const parent = chat.parent === null ? undefined : world.chats.get(chat.parent);
  const lastSeq = chat.messages.length;
  // With `until` at 5000 and now at 6000 the result is false, even though member.muted is still
  // true.
  const muted = !!member?.muted && !(member.mute?.until && member.mute.until <= now);
  const support = chat.support;
  // A reader without a membership gets 0, which lies in the past, so isSilenced is false for them.
  const silencedUntil = member?.silencedUntil ?? 0;
  const isSilenced = silencedUntil > now;
  // Takes the first member who isn't the reader. Their name and avatar then replace those of the
  // chat, so each side of a direct chat sees the other person.
  const other = chat.kind === 'dm' && [...chat.members.keys()].find((id) => id !== reader);
  const partner = other ? world.accounts.get(other) : undefined;
  const peer =
    support && world.accounts.get(support[support.student === reader ? 'coach' : 'student']);
  // In the group for withoutOff, usual settings become null, such as an emoji mode of 'all'.
  // memberPerms is compared by content, because === would fail for an equal copy. A silencedUntil
  // of Infinity gives write_banned true but muted_until false, since only a finite end is passed
  // on.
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
    member_count: memberCount(chat),
    room: chat.room,
    private_chat: chat.privateChat ? 1 : 0,
    private_msg: chat.privateMsg ? 1 : 0,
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
    brand: brandOf(world, chat),
    anonymous: member?.anonymous ?? false,
    course: chat.course ? 1 : 0,
    join_form: chat.joinForm.questions.length > 0 || chat.joinForm.rules !== '' ? 1 : 0,
    paid: chat.paid ? 1 : 0,
    ...withoutOff({
      about: chat.about,
      avatar: world.picture(partner ? partner.avatar : chat.avatar),
      handle: chat.handle,
      visibility: chat.visibility,
      official: chat.official,
      academy_id: chat.academy,
      parent_chat_id: chat.parent,
      created_by: chat.createdBy,
      my_perms: member?.perms,
      my_title: member?.title,
      can_signal: canSignal(chat, member),
      write_banned: isSilenced,
      muted_until: isSilenced && Number.isFinite(silencedUntil) && silencedUntil,
      member_perms: isDeepStrictEqual(chat.memberPerms, USUAL_PERMISSIONS)
        ? null
        : chat.memberPerms,
      slow_mode: chat.slowMode,
      hide_members: chat.hideMembers,
      auto_delete: chat.autoDelete,
      emoji_mode: chat.emojiMode === 'all' ? null : chat.emojiMode,
      reactions: chat.reactions.mode === 'all' ? null : chat.reactions,
      no_screenshots: chat.noScreenshots,
      no_save: chat.noSave,
      locked_content: isLocked(chat, member),
      access_mode: chat.accessMode,
      ads_on: chat.adsOn,
      signals: chat.signals,
      signals_who: chat.signalsWho,
    }),
  };
}

/**
 * Adds a number kept apart from the members map: 3 entries and furtherMembers of 500 give 503. Use
 * this sum, not members.size, wherever a count is shown.
 */
export const memberCount = (chat: Chat) => chat.members.size + chat.furtherMembers;

/** A chat as listed for people who may not be in it. */
export function listedChat(world: World, chat: Chat, me: string): ListedChatRecord {
  // Title and avatar are the chat's own, unlike in chatFor, which puts in the partner's for a
  // direct chat. `me` affects only `joined`.
  const { id, title, about, handle, format, visibility } = chat;
  return {
    id,
    title,
    format,
    visibility,
    kind: chat.kind,
    ...withoutOff({ about, handle, official: chat.official }),
    avatar: world.picture(chat.avatar),
    member_count: memberCount(chat),
    brand: brandOf(world, chat),
    joined: chat.members.has(me),
  };
}
