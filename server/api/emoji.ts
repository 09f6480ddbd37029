/*
 * Serves custom emoji, each member's saved set of them, and a searchable list of generated GIFs
 * and stickers. Making an emoji builds on an image that is already among the world's files under
 * the emoji's id; the route only adds the name, the plain alternative and, if wanted, a chat.
 * Emoji of a chat are governed by the right to edit its info, the others by their owner.
 */
import type { GifItemRecord } from '../../src/lib/records';
import { demand, entered } from '../access';
import { digits, maybe, one, text } from '../checks';
import { faceMeans, FACES, hoppingFace, sticker } from '../lively/faces';
import { refuse, route } from '../router';
import type { Emoji, World } from '../world';
import { logged } from './log';

const emojiRecord = ({ id, name, alt, url }: Emoji) => ({ id, name, alt, url });

const GIFS_A_PAGE = 9;

/** The provider's GIFs and stickers: faces that hop, and faces that keep still. */
export function gifs(world: World, type: 'gifs' | 'stickers', wanted = ''): GifItemRecord[] {
  const isMoving = type === 'gifs';
  const all = Array.from({ length: FACES }, (_, n) => n);
  return all
    .filter((n) => faceMeans(n, wanted))
    .map((n) => {
      // The key is fixed by type and number, so each picture is registered once, and later
      // searches find the same file.
      const key = `${type}/${n}.${isMoving ? 'gif' : 'png'}`;
      if (!world.files.has(key))
        world.files.set(key, {
          key,
          type: isMoving ? 'image/gif' : 'image/png',
          // A function, so the picture isn't drawn until its bytes are asked for.
          bytes: () => (isMoving ? hoppingFace(n) : sticker(n)),
          chat: null,
          owner: '',
          at: world.now(),
        });
      // Needs the file registered above, hence the order.
      const url = world.picture(key)!;
      const size = isMoving ? 120 : 256;
      return { id: `${type}_${n}`, preview: url, url, w: size, h: size };
    });
}

export const emojiRoutes = [
  route('GET', '/emoji', { query: { chat: maybe(text(1, 64)) } }, ({ world, me, query }) => {
    // Called for its check alone; the emoji of a chat are listed after it.
    if (query.chat !== undefined) entered(world, query.chat, me);
    const all = [...world.emoji.values()];
    // Saved ids are matched against the emoji that exist, so a deleted one drops out of the list
    // without any cleaning up.
    const saved = world.savedEmoji.get(me);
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
      // The dot ends the id, so "cat" finds "e/cat.png" but not "e/cat_2.png".
      const file = [...world.files.values()].find(({ key }) => key.startsWith(`e/${id}.`));
      // A missing image and one of somebody else get the same answer.
      if (file?.owner !== me) return refuse(404, 'emoji_not_found');
      if (chat !== null) {
        const place = entered(world, chat, me);
        demand(place.member, 'edit_info');
        logged(world, place.chat, place.member, 'emoji_add', { detail: { name } });
      }
      world.emoji.set(id, { id, name, alt, chat, owner: me, url: world.picture(file.key)! });
    },
  ),

  route('DELETE', '/emoji/:id', {}, ({ world, me, at }) => {
    const emoji = world.emoji.get(at.id) ?? refuse(404, 'emoji_not_found');
    // In a chat the right counts and not the owner, so one member may delete what another has
    // added.
    if (emoji.chat !== null) demand(entered(world, emoji.chat, me).member, 'edit_info');
    else if (emoji.owner !== me) refuse(403, 'forbidden');
    world.emoji.delete(at.id);
    // Removing entries from a Map while going through its keys is allowed in JavaScript.
    for (const key of world.files.keys())
      if (key.startsWith(`e/${at.id}.`)) world.files.delete(key);
  }),

  route('POST', '/emoji/:id/save', {}, ({ world, me, at }) => {
    if (!world.emoji.has(at.id)) refuse(404, 'emoji_not_found');
    // Set.add returns the set itself, so this stores the member's set, old or new, with the id in
    // it.
    world.savedEmoji.set(me, (world.savedEmoji.get(me) ?? new Set()).add(at.id));
  }),

  route('DELETE', '/emoji/:id/save', {}, ({ world, me, at }) => {
    world.savedEmoji.get(me)?.delete(at.id);
  }),

  route(
    'GET',
    '/gifs',
    {
      query: { type: one('gifs', 'stickers'), q: maybe(text(0, 100)), offset: maybe(digits()) },
    },
    ({ world, query }) => {
      if (world.features.gif !== true) refuse(503, 'gifs_not_configured');
      const found = gifs(world, query.type, query.q?.trim().toLowerCase());
      const from = query.offset ?? 0;
      const end = from + GIFS_A_PAGE;
      // With 20 results, the pages start at 0, 9 and 18; the last ends at 27, past the results, so
      // next is null.
      return { items: found.slice(from, end), next: end < found.length ? end : null };
    },
  ),
];
