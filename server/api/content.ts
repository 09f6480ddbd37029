/*
 * Lists the files and links of a chat, archives files, and serves stickers, custom emoji, link
 * previews, promos and ads. File lists are not stored: each request builds them from the chat's
 * messages, public and private, and filters them by what the member may see. A message leads to
 * its file through media.key, and the archived flag sits on that file in world.files. Archiving by
 * file id and by message number therefore end in the same archive().
 */
import type { FileItemRecord } from '../../src/lib/records';
import { demand, entered, reached } from '../access';
import { digits, flag, maybe, one, text } from '../checks';
import { hoppingFace, sticker } from '../lively/drawing';
import { post } from '../posting';
import { refuse, route } from '../router';
import { isStaff, messageFor, sees } from '../views';
import type { Chat, Emoji, Member, Message, World } from '../world';

/**
 * Has no g flag, so that each test starts at the beginning of the text. With that flag the
 * expression would remember its last position and could miss a link in the next message.
 */
const LINK = /https?:\/\/\S+/;
const TABS = ['media', 'docs', 'voice', 'links', 'archived'] as const;
/**
 * The archived tab takes each kind that the media, docs and voice tabs take; isArchived() then
 * narrows the list down.
 */
const TAB_KINDS: Record<(typeof TABS)[number], string[]> = {
  media: ['image', 'video'],
  docs: ['file'],
  voice: ['voice'],
  links: ['text'],
  archived: ['image', 'video', 'file', 'voice'],
};

/**
 * The flag belongs to the file, so messages that share a key are archived together. A message
 * whose file is not in the world counts as not archived.
 */
const isArchived = (world: World, message: Message) =>
  world.files.get(message.media?.key ?? '')?.archived === true;

/**
 * The message must have media with a key; callers check that first, which is what the non-null
 * assertions rest on.
 */
function fileItem(world: World, message: Message): FileItemRecord {
  const { key = '', tkey, name, mime, size = 0 } = message.media!;
  // The id is the last part of the key up to its first dot: "f/ab12.tar.gz" gives "ab12". The
  // archive route looks for that same part in the keys, so both have to change together.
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
    expires_at: null,
    original_until: null,
  };
}

/**
 * Newest first. Archived files also stay in the tab of their kind. A link needs no media, only a
 * text that contains one, while the other tabs require a key.
 */
function fileMessages(world: World, chat: Chat, member: Member, tab: (typeof TABS)[number]) {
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

/**
 * The message may be undefined, because the search by file id passes on whatever it found. That
 * case and a message without a stored file are both answered with 404.
 */
function archive(world: World, message: Message | undefined, archived: boolean) {
  const file = world.files.get(message?.media?.key ?? '') ?? refuse(404, 'file_not_found');
  file.archived = archived;
  return {};
}

const emojiRecord = ({ id, name, alt, url }: Emoji) => ({ id, name, alt, url });

/** Twelve faces that hop and twelve that keep still. */
export function gifs(world: World, type: 'gifs' | 'stickers') {
  const key = (n: number) => `${type}/${n}.${type === 'gifs' ? 'gif' : 'png'}`;
  return Array.from({ length: 12 }, (_, n) => {
    // Each file is added once, on the first request, so later calls keep its original time.
    if (!world.files.has(key(n)))
      world.files.set(key(n), {
        key: key(n),
        type: type === 'gifs' ? 'image/gif' : 'image/png',
        // Drawn only when the bytes are asked for, so listing the pictures stays cheap.
        bytes: () => (type === 'gifs' ? hoppingFace(n) : sticker(n)),
        chat: null,
        owner: '',
        at: world.now(),
      });
    const url = world.picture(key(n))!;
    const size = type === 'gifs' ? 120 : 256;
    return { id: `${type}_${n}`, preview: url, url, w: size, h: size };
  });
}

export const contentRoutes = [
  route(
    'GET',
    '/chats/:id/files',
    { query: { type: one(...TABS), before: maybe(digits(1)) } },
    ({ world, me, at, query }) => {
      const { chat, member } = entered(world, at.id, me);
      const all = fileMessages(world, chat, member, query.type);
      if (query.type === 'links') {
        // For links, the cursor is a message number: the page holds up to 40 messages with a lower
        // seq. In the other tabs it is a number of files.
        const page = all.filter(({ seq }) => seq < (query.before ?? Infinity)).slice(0, 40);
        return { messages: page.map((message) => messageFor(world, chat, message, me)) };
      }
      // A cursor counts from the oldest file, so that new ones don't move the pages.
      const end = Math.min(query.before ?? all.length, all.length);
      // With 100 files and no cursor, this takes 0 to 40 and next is 60. A cursor of 60 takes 40
      // to 80 and gives 20, which takes the last 20 files. Then next is 0 and is left out, which
      // ends the list.
      const page = all.slice(all.length - end, all.length - end + 40);
      const next = end - page.length;
      return {
        files: page.map((message) => fileItem(world, message)),
        ...(next > 0 && { next }),
        can_archive: isStaff(member),
        ttl_days: world.pricing.file_ttl_days,
      };
    },
  ),

  route('GET', '/chats/:id/storage', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    if (!isStaff(member)) refuse(403, 'admin_only');
    const used = chat.messages.reduce((sum, { media }) => sum + (media?.size ?? 0), 0);
    const { storage_free_gb: free, storage_gb_month_usd: price } = world.pricing;
    // The free amount is turned into bytes to be comparable with the used size: 5 GB become 5 368
    // 709 120.
    const storage = { used, free: free * 1024 ** 3, price_gb_month_usd: price, monthly_usd: 0 };
    return { storage, wallet: { balance: 0 }, ttl_days: world.pricing.file_ttl_days };
  }),

  route(
    'POST',
    '/chats/:id/files/:file/archive',
    { body: { archived: flag } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      if (!isStaff(member)) refuse(403, 'admin_only');
      // The slash and the dot make the id match as a whole. Without them, "ab1" would also find
      // the file "ab12".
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
      if (!isStaff(member)) refuse(403, 'admin_only');
      return archive(world, message, body.archived);
    },
  ),

  route('GET', '/chats/:id/messages/:seq/file', {}, ({ world, me, at }) => {
    const { message } = reached(world, at.id, at.seq, me);
    // A message without a file is no error here and gets an empty answer. The check also meets the
    // condition that fileItem() sets.
    if (!message.media?.key) return {};
    const { id, size, archived } = fileItem(world, message);
    return { file: { id, size, archived, original_available: false, original_until: 0 } };
  }),

  route(
    'GET',
    '/gifs',
    {
      query: { type: one('gifs', 'stickers'), q: maybe(text(0, 100)), offset: maybe(digits()) },
    },
    ({ world, query }) => {
      if (world.features.gif !== true) refuse(503, 'gifs_not_configured');
      const from = query.offset ?? 0;
      const items = gifs(world, query.type).slice(from, from + 9);
      // Pages hold nine of the twelve pictures: offset 0 gives nine and next 9, offset 9 gives the
      // remaining three and null.
      return { items, next: from + items.length < 12 ? from + items.length : null };
    },
  ),

  route('GET', '/link-preview', { query: { url: text(1, 2000) } }, ({ query }) => {
    let url: URL;
    try {
      url = new URL(query.url);
    } catch {
      return refuse(400, 'bad_url');
    }
    // Decoding has to come before splitting, or the percent signs would break a word in another
    // script into pieces of hex code. The expression accepts letters and digits of any script.
    const words = decodeURIComponent(url.pathname)
      .split(/[^\p{L}\p{N}]+/u)
      .filter(Boolean);
    const title = words.join(' ');
    const site = url.hostname.replace(/^www\./, '');
    if (title === '') return { url: url.href, site };
    return {
      title: title.charAt(0).toUpperCase() + title.slice(1),
      url: url.href,
      site,
      desc: `What ${site} has to say about ${title}.`,
    };
  }),

  route('GET', '/emoji', { query: { chat: maybe(text(1, 64)) } }, ({ world, me, query }) => {
    // The chat is optional, but if one is named, the caller has to be let in before its emoji are
    // sent.
    if (query.chat !== undefined) entered(world, query.chat, me);
    const all = [...world.emoji.values()];
    const saved = world.savedEmoji.get(me);
    // An emoji made for a chat appears under that chat and not under its maker's own. The saved
    // list is independent of both, so an emoji can appear there as well. Without a chat in the
    // query, the chat list is empty.
    return {
      mine: all.filter((e) => e.owner === me && e.chat === null).map(emojiRecord),
      saved: all.filter((e) => saved?.has(e.id)).map(emojiRecord),
      chat: all.filter((e) => e.chat !== null && e.chat === query.chat).map(emojiRecord),
    };
  }),

  route(
    'POST',
    '/emoji',
    {
      body: {
        id: text(2, 40, /^[a-z0-9_]+$/),
        name: text(0, 24),
        alt: text(0, 40),
        chat: maybe(text(1, 64)),
      },
    },
    ({ world, me, body }) => {
      const { id, name, alt, chat = null } = body;
      // The picture has to be in the world before the emoji is made. The dot ends the id, so "cat"
      // doesn't find the picture of "cat_2".
      const file = [...world.files.values()].find(({ key }) => key.startsWith(`e/${id}.`));
      if (file?.owner !== me) return refuse(404, 'emoji_not_found');
      if (chat !== null) demand(entered(world, chat, me).member, 'edit_info');
      // Sending the same id again replaces the name, alt text and chat.
      world.emoji.set(id, { id, name, alt, chat, owner: me, url: world.picture(file.key)! });
      return {};
    },
  ),

  route('DELETE', '/emoji/:id', {}, ({ world, me, at }) => {
    const emoji = world.emoji.get(at.id) ?? refuse(404, 'emoji_not_found');
    if (emoji.owner !== me) refuse(403, 'forbidden');
    // The id may remain in the saved sets of other accounts. That doesn't show, because the emoji
    // list starts from the emoji that exist.
    world.emoji.delete(at.id);
    return {};
  }),

  route('POST', '/emoji/:id/save', {}, ({ world, me, at }) => {
    if (!world.emoji.has(at.id)) refuse(404, 'emoji_not_found');
    // A Set's add() returns the set itself, so this stores the old or new set with the id in it.
    // Saving twice changes nothing.
    world.savedEmoji.set(me, (world.savedEmoji.get(me) ?? new Set()).add(at.id));
    return {};
  }),

  route('DELETE', '/emoji/:id/save', {}, ({ world, me, at }) => {
    world.savedEmoji.get(me)?.delete(at.id);
    return {};
  }),

  route('GET', '/chats/:id/bot-info', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    // A chat without a bot and one whose bot has no account any more both get null.
    const bot = chat.bot === null ? undefined : world.accounts.get(chat.bot);
    return { bot: bot ? { name: bot.name, can_ask: true } : null };
  }),

  route(
    'POST',
    '/chats/:id/promo',
    { body: { chat: text(1, 64), text: maybe(text(0, 300)) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      demand(member, 'post');
      const other = world.chats.get(body.chat);
      if (!other || other.visibility === 'private') return refuse(400, 'bad_promo');
      post(world, chat, {
        kind: 'promo',
        sender: me,
        text: body.text ?? '',
        media: {
          chat_id: other.id,
          format: other.format,
          paid: other.paid,
          avatar_key: other.avatar,
          title: other.title,
          member_count: other.members.size + other.furtherMembers,
          handle: other.handle,
          about: other.about,
        },
      });
      return {};
    },
  ),

  route('GET', '/ads/info', {}, ({ world }) => ({
    enabled: world.features.ads === true,
    cpm_usd: 2,
    owner_share_percent: 50,
  })),

  route('GET', '/chats/:id/ad', {}, ({ world, me, at }) => {
    const { chat } = entered(world, at.id, me);
    // Takes the first match in the map's order, so the choice isn't random. Once the caller joins
    // that community, a later one takes its place.
    const target = [...world.chats.values()].find(
      (other) =>
        other.visibility === 'public' && other.kind === 'community' && !other.members.has(me),
    );
    if (!chat.adsOn || world.features.ads !== true || !target) return { ad: null };
    return {
      ad: {
        id: `ad_${target.id}`,
        title: target.title,
        body: target.about,
        target: {
          id: target.id,
          title: target.title,
          avatar_key: target.avatar,
          member_count: target.members.size + target.furtherMembers,
          format: target.format,
        },
      },
    };
  }),

  route('POST', '/ads/:id/view', { body: { chat: text(1, 64) } }, () => ({})),
];
