/*
 * Shows platform staff how much storage each group and community uses, sets how long a chat keeps
 * its files and deletes old attachments by hand. Sizes are added up from the messages on each
 * request. Deleting marks the attachment as expired, which takes it out of later sums and batches.
 * The mode in `cleanup` decides whether a purge deletes, only counts or is refused.
 */
import type { StorageGroupRecord, StorageMode } from '../../src/lib/records';
import { demandPlatformAdmin } from '../access';
import { digits, flag, one, orNull, text, whole } from '../checks';
import { changed } from '../posting';
import { refuse, route } from '../router';
import { type Chat, inWorld, type Message, type World } from '../world';
import { keepingOf } from './file';

/** The most files that one call deletes. */
const BATCH = 30;
/** The smaller copies of a picture take this part of its size. */
const SMALL_PART = 1 / 20;

/** Whether staff may delete attachments by hand. A test sets it. */
export const cleanup = inWorld((): { mode: StorageMode } => ({ mode: 'on' }));

const size = ({ media }: Message): number => media?.size ?? 0;
/**
 * An expired attachment keeps its key, so both conditions are needed.
 */
const hasFile = ({ media }: Message) => media?.key !== undefined && media.expired !== true;
const filesIn = (chat: Chat) => [...chat.messages, ...chat.privateMessages].filter(hasFile);

function groupRecord(world: World, chat: Chat): Required<StorageGroupRecord> {
  const files = filesIn(chat);
  const original = files.reduce((sum, file) => sum + size(file), 0);
  const pictures = files.filter(({ media }) => media?.tkey !== undefined);
  // Only files with a tkey have smaller copies. Two of 1,000,000 and 500,000 bytes add 75,000.
  const small = Math.round(pictures.reduce((sum, file) => sum + size(file) * SMALL_PART, 0));
  // The file figures include private messages, but message_count covers only chat.messages.
  return {
    chat_id: chat.id,
    title: chat.title,
    retention_days: keepingOf(world).get(chat.id)?.retentionDays ?? null,
    media_bytes: original + small,
    message_count: chat.messages.length,
    file_count: files.length,
    original_bytes: original,
    small_bytes: small,
  };
}

/**
 * Title is missing here because it is compared as text, not as a number.
 */
const FIELDS = {
  media: 'media_bytes',
  messages: 'message_count',
  files: 'file_count',
  original: 'original_bytes',
  small: 'small_bytes',
} as const;

/**
 * A file without an entry in world.files counts as not archived. The key is certain to exist,
 * since filesIn has already checked it.
 */
const eligible = (world: World, chat: Chat, before: number) =>
  filesIn(chat).filter(
    ({ media, createdAt }) => createdAt < before && !world.files.get(media!.key!)?.archived,
  );

function purge(world: World, chat: Chat, files: Message[]) {
  // Of 70 files one call takes 30 and reports has_more, so the caller repeats it until that is
  // false.
  const batch = files.slice(0, BATCH);
  for (const message of batch) {
    world.files.delete(message.media!.key!);
    // Without this mark the next call would pick the same files again. The other media details
    // stay on the message.
    message.media = { ...message.media, expired: true };
    changed(world, chat, message);
  }
  // A video has several files, which are deleted a little later.
  const pending = batch.filter(({ kind }) => kind === 'video').length;
  return {
    claimed: batch.length,
    completed: batch.length - pending,
    pending,
    has_more: files.length > batch.length,
  };
}

export const adminStorageRoutes = [
  route(
    'GET',
    '/admin/storage',
    {
      query: {
        page: digits(1),
        limit: digits(1, 100),
        sort: one('title', 'media', 'messages', 'files', 'original', 'small'),
        direction: one('asc', 'desc'),
      },
    },
    ({ world, me, query: { page, limit, sort, direction } }) => {
      demandPlatformAdmin(world, me);
      const rising = direction === 'asc' ? 1 : -1;
      const groups = [...world.chats.values()]
        .filter(({ kind }) => kind === 'group' || kind === 'community')
        .map((chat) => groupRecord(world, chat))
        .sort((a, b) => {
          const order =
            sort === 'title'
              ? a.title.localeCompare(b.title)
              : (a[FIELDS[sort]] ?? 0) - (b[FIELDS[sort]] ?? 0);
          return order * rising;
        });
      // Page 2 with a limit of 50 takes entries 50 to 99 by index, and has_more is true only
      // beyond 100 groups.
      return {
        groups: groups.slice((page - 1) * limit, page * limit),
        page,
        has_more: groups.length > page * limit,
        storage_v2: cleanup(world).mode,
      };
    },
  ),

  route(
    'PUT',
    '/admin/storage/:id/retention',
    { body: { retention_days: orNull(whole(1, 100_000_000)) } },
    ({ world, me, at, body: { retention_days: days } }) => {
      demandPlatformAdmin(world, me);
      if (!world.chats.has(at.id)) refuse(404, 'chat_not_found');
      // Other keeping settings of the chat survive. Null is stored too and reads the same as a
      // chat with no setting.
      keepingOf(world).set(at.id, { ...keepingOf(world).get(at.id), retentionDays: days });
      return { retention_days: days };
    },
  ),

  route(
    'POST',
    '/admin/storage/purge',
    { body: { chat_id: text(1, 64), before: whole(1), confirm: text(0, 300), dry: flag } },
    ({ world, me, body: { chat_id: id, before, confirm, dry } }) => {
      demandPlatformAdmin(world, me);
      const chat = world.chats.get(id) ?? refuse(404, 'chat_not_found');
      // The title must match exactly, even for a trial run.
      if (confirm !== chat.title) refuse(409, 'title_confirmation_required');
      const { mode } = cleanup(world);
      const files = eligible(world, chat, before);
      // In dry mode a call only counts, even if it asked for a real deletion.
      if (dry || mode === 'dry') {
        return {
          file_count: files.length,
          bytes: files.reduce((sum, file) => sum + size(file), 0),
        };
      }
      // This comes after the trial run, so counting still works while deleting is switched off.
      if (mode === 'off') refuse(403, 'storage_v2_off');
      return purge(world, chat, files);
    },
  ),
];
