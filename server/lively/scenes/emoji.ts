/*
 * Registers custom emoji as files and records in the world, then shows them in use: saved by
 * members, inside a message and as reactions. Everything is tied together by ids built from owner
 * and sign. The chat `c_photo` and one particular message in it must exist beforehand, so the
 * scene that writes them has to run first.
 */
import type { TextEntityRecord } from '../../../src/lib/records';
import type { Message, World } from '../../world';
import { emojiPicture, type Sign } from '../faces';

interface Pack {
  owner: string;
  chat: string | null;
  /** The plain emoji that stands for each, and its colour. */
  signs: [Sign, alt: string, hue: number][];
}

const PACKS: Pack[] = [
  {
    owner: 'u_grace',
    chat: 'c_photo',
    signs: [
      ['star', '⭐', 45],
      ['flower', '🌸', 330],
      ['moon', '🌙', 215],
      ['drop', '💧', 200],
    ],
  },
  {
    owner: 'u_layla',
    chat: 'c_markets',
    signs: [
      ['bolt', '⚡', 48],
      ['star', '🌟', 150],
      ['heart', '💚', 140],
    ],
  },
  {
    owner: 'u_sam',
    chat: null,
    signs: [
      ['heart', '🧡', 24],
      ['bolt', '⚡', 270],
    ],
  },
];

/** Custom emoji of two communities and a member; some are saved, or used in messages. */
export function emojiPacks(world: World) {
  for (const { owner, chat, signs } of PACKS)
    for (const [sign, alt, hue] of signs) {
      // `u_grace` and `star` give `grace_star_p`. The saved sets, the message and the reactions
      // below spell out such ids, so a new pattern must be applied there too.
      const id = `${owner.slice(2)}_${sign}_p`;
      const key = `e/${id}.png`;
      const bytes = () => emojiPicture(sign, hue);
      // The file is entered before its address is requested, since the next line relies on
      // `world.picture` returning one for this key.
      world.files.set(key, { key, type: 'image/png', bytes, chat: null, owner, at: world.now() });
      world.emoji.set(id, { id, name: sign, alt, chat, owner, url: world.picture(key)! });
    }
  // The saved emoji belong to other owners than the member who saves them.
  world.savedEmoji.set('u_sam', new Set(['layla_star_p', 'grace_moon_p']));
  world.savedEmoji.set('u_layla', new Set(['sam_heart_p']));

  const photos = world.chats.get('c_photo')!.messages;
  // Found by its opening words, so rewording that message elsewhere makes the lookup fail and
  // stops the start.
  const wall = photos.find(({ text }) => text.startsWith('The second one belongs'))!;
  write(wall, '⭐ The second one belongs on a wall, Mei. 🌸', ['grace_star_p', 'grace_flower_p']);
  wall.reactions = { ':grace_star_p:': ['u_mei', 'u_sam'], ':sam_heart_p:': ['u_ada'] };
}

/** Replaces the plain emoji of a text by custom ones, in order. */
function write(message: Message, text: string, ids: string[]) {
  // Offsets and lengths count UTF-16 units, as JavaScript strings do. In the text above, the star
  // has offset 0 and length 1, the flower offset 41 and length 2. Matches pair with `ids` by
  // position, so there must be an id for each. An emoji joined from several pictographs would
  // match more than once.
  const plain = [...text.matchAll(/\p{Extended_Pictographic}/gu)];
  message.text = text;
  message.ents = plain.map(({ index, 0: alt }, i): TextEntityRecord => ({
    o: index,
    l: alt.length,
    e: ids[i]!,
  }));
}
