/*
 * Lists the files and links of a chat by tab, reports storage, and archives files so that they
 * don't expire. Files are not kept in a list of their own: each tab is filtered from the chat's
 * messages, public and private, by what the member may see. The dates for expiry and for original
 * quality are derived from the message's time and the chat's keeping rules. Archiving sets a mark
 * on the stored file, and the expiry date reads it from there.
 */
import type { FileItemRecord, RetentionRecord } from '../../src/lib/records';
import { dollars } from '../../src/lib/records/money';
import { demandTeam, entered, isTeam, reached, sees } from '../access';
import { digits, flag, maybe, one } from '../checks';
import { refuse, route } from '../router';
import { messageFor } from '../views';
import { type Chat, inWorld, type Member, type Message, type World } from '../world';
import { walletBalance } from './wallet';

/**
 * Without the g flag, since test() on a global pattern would remember its position from one
 * message to the next.
 */
const LINK = /https?:\/\/\S+/;
const TABS = ['media', 'docs', 'voice', 'links', 'archived'] as const;
const TAB_KINDS: Record<(typeof TABS)[number], string[]> = {
  media: ['image', 'video'],
  docs: ['file'],
  voice: ['voice'],
  links: ['text'],
  archived: ['image', 'video', 'file', 'voice'],
};

const DAY = 86_400_000;

interface Keeping {
  /** Days for which photos and videos keep their original size. */
  originalDays?: number;
  /** Days for which attachments are kept; null means no end. */
  retentionDays?: number | null;
}

/** By chat id. In other chats, only documents expire, after the platform's usual time. */
export const keepingOf = inWorld(() => new Map<string, Keeping>());

/**
 * A setting that is absent is left out of the answer, while a retention of null is sent, because
 * it means no end.
 */
function retention(world: World, chat: string): RetentionRecord {
  const { originalDays, retentionDays } = keepingOf(world).get(chat) ?? {};
  return {
    ttl_days: world.pricing.file_ttl_days,
    ...(originalDays !== undefined && { storage_v2: true }),
    ...(retentionDays !== undefined && { retention_days: retentionDays }),
  };
}

const isArchived = (world: World, message: Message) =>
  world.files.get(message.media?.key ?? '')?.archived === true;

/** When the server deletes a file; null means never. */
function expiryOf(world: World, chat: string, message: Message): number | null {
  // Three cases: null keeps everything, a number applies to every kind of attachment, and
  // undefined falls back to the platform's time for documents only.
  const { retentionDays } = keepingOf(world).get(chat) ?? {};
  if (isArchived(world, message) || retentionDays === null) return null;
  // With 30 days set, a photo and a document both go 30 days after the message; with nothing set,
  // the photo has no end.
  const days = retentionDays ?? (message.kind === 'file' ? world.pricing.file_ttl_days : undefined);
  return days === undefined ? null : message.createdAt + days * DAY;
}

function originalUntil(world: World, chat: string, message: Message): number | null {
  const { originalDays } = keepingOf(world).get(chat) ?? {};
  const isPicture = message.kind === 'image' || message.kind === 'video';
  // Null both for other kinds of files and for chats without this setting.
  return isPicture && originalDays !== undefined ? message.createdAt + originalDays * DAY : null;
}

function fileItem(world: World, chat: string, message: Message): FileItemRecord {
  // Callers must pass a message with media that has a key; the tab filter and the single-file
  // route see to that.
  const { key = '', tkey, name, mime, size = 0 } = message.media!;
  // The id is the last part of the key up to its first dot: "a/b/x1.png" gives "x1". The archive
  // route searches for it in the same form.
  return {
    id: key.split('/').at(-1)!.split('.')[0]!,
    kind: message.kind as FileItemRecord['kind'],
    url: world.picture(key)!,
    ...(tkey !== undefined && { thumb: world.picture(tkey)! }),
    name,
    mime,
    size,
    created_at: message.createdAt,
    seq: message.seq,
    private: message.thread !== undefined,
    private_thread: message.thread,
    archived: isArchived(world, message),
    expires_at: expiryOf(world, chat, message),
    original_until: originalUntil(world, chat, message),
  };
}

function fileMessages(world: World, chat: Chat, member: Member, tab: (typeof TABS)[number]) {
  // Private messages are mixed in here, so the check with sees must stay: it decides which of them
  // this member gets.
  return [...chat.messages, ...chat.privateMessages]
    .filter(
      (message) =>
        TAB_KINDS[tab].includes(message.kind) &&
        !message.hidden &&
        sees(chat, member, message) &&
        (tab === 'links' ? LINK.test(message.text) : Boolean(message.media?.key)) &&
        (tab !== 'archived' || isArchived(world, message)),
    )
    .sort((a, b) => b.createdAt - a.createdAt);
}

function archive(world: World, message: Message | undefined, archived: boolean) {
  // A message that wasn't found, one without media and a file that is gone all end in the same
  // 404.
  const file = world.files.get(message?.media?.key ?? '') ?? refuse(404, 'file_not_found');
  file.archived = archived;
}

export const fileRoutes = [
  route(
    'GET',
    '/chats/:id/files',
    { query: { type: one(...TABS), before: maybe(digits(1)) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      const all = fileMessages(world, chat, member, query.type);
      if (query.type === 'links') {
        // Links page by message number, 40 at a time, and the cursor itself is left out.
        const page = all.filter(({ seq }) => seq < (query.before ?? Infinity)).slice(0, 40);
        return { messages: page.map((message) => messageFor(world, chat, message, me)) };
      }
      // A cursor counts from the oldest file, so that new ones don't move the pages.
      const end = Math.min(query.before ?? all.length, all.length);
      // With 100 files the first page is 0 to 39 and next is 60; the second starts at 100 - 60 =
      // 40. If a file arrives in between, it starts at 101 - 60 = 41, which is the same file as
      // before.
      const page = all.slice(all.length - end, all.length - end + 40);
      // The number of older files still to come; at 0 it is left out, which ends the paging.
      const next = end - page.length;
      return {
        files: page.map((message) => fileItem(world, at.id, message)),
        ...(next > 0 && { next }),
        can_archive: isTeam(member),
        ...retention(world, at.id),
      };
    },
  ),

  route('GET', '/chats/:id/storage', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demandTeam(member);
    const used = chat.messages.reduce((sum, { media }) => sum + (media?.size ?? 0), 0);
    const { storage_free_gb: free, storage_gb_month_usd: price } = world.pricing;
    const storage = {
      used,
      free: free * 1024 ** 3,
      price_gb_month_usd: price,
      monthly_usd: dollars(0),
    };
    return { storage, wallet: { balance: walletBalance(world, me) }, ...retention(world, at.id) };
  }),

  route(
    'POST',
    '/chats/:id/files/:file/archive',
    { body: { archived: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demandTeam(member);
      // The slash and the dot enclose the id, so part of a longer name doesn't match.
      const message = [...chat.messages, ...chat.privateMessages].find(({ media }) =>
        media?.key?.includes(`/${at.file}.`),
      );
      return archive(world, message, body.archived);
    },
  ),

  route(
    'POST',
    '/chats/:id/messages/:seq/archive',
    { body: { archived: flag } },
    ({ world, me, at, body }) => {
      const { member, message } = reached(world, at.id, at.seq, me);
      demandTeam(member);
      return archive(world, message, body.archived);
    },
  ),

  route('GET', '/chats/:id/messages/:seq/file', {}, ({ world, me, at }) => {
    const { message } = reached(world, at.id, at.seq, me);
    // Messages without a stored file get an empty answer and no error, and fileItem relies on the
    // key.
    if (!message.media?.key) return {};
    const { id, size, archived, original_until: until } = fileItem(world, at.id, message);
    // Null becomes 0, a time long past, so the original counts as unavailable.
    const original = { original_available: (until ?? 0) > world.now(), original_until: until ?? 0 };
    return { file: { id, size, archived, ...original } };
  }),
];
