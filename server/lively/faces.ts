/*
 * Draws faces and emoji from yes-or-no functions that tell whether a point lies in a shape. A
 * face's number stands for a mood and a skin hue together; `face` turns it into a palette index
 * for each pixel, which `sticker` hands to `png` and `hoppingFace` packs into a GIF itself.
 * `emojiPicture` does the same for a single sign with a darker rim. Both PNG kinds pass through
 * `cutOut`, so palette place 0 has to be the background.
 */
import { chunk, colour, png, type Rgb } from './drawing';

/**
 * Points are measured from the centre, with x to the right and y downwards, so negative y is up.
 */
type Shape = (x: number, y: number) => boolean;

const disc =
  (cx: number, cy: number, r: number): Shape =>
  (x, y) =>
    Math.hypot(x - cx, y - cy) < r;
/**
 * A strip 0.14 thick of a circle around (0, cy), cut off near the middle. `way` 1 keeps the lower
 * part, a smile; -1 keeps the upper part, a frown. `SMILE` shows only where y is above 0.225.
 */
const bow =
  (cy: number, r: number, way: 1 | -1): Shape =>
  (x, y) =>
    (y - cy) * way > r * 0.35 && Math.abs(Math.hypot(x, y - cy) - r) < 0.07;
/**
 * `w` and `h` are half the width and height: the default draws a bar 0.1 tall.
 */
const bar =
  (cx: number, cy: number, w: number, h = 0.05): Shape =>
  (x, y) =>
    Math.abs(x - cx) < w && Math.abs(y - cy) < h;
/**
 * The eye at negative x comes first; the wink takes one from `OPEN` and one from `CLOSED` by that
 * order.
 */
const both = (eye: (cx: number) => Shape): Shape[] => [eye(-0.35), eye(0.35)];

const OPEN = both((cx) => disc(cx, -0.2, 0.1));
const CLOSED = both((cx) => bar(cx, -0.18, 0.14));
const SMILE = bow(0.05, 0.5, 1);

interface Mood {
  /** What people search for, in the languages of the app. */
  words: string;
  /**
   * Drawn in palette place 2, over the skin.
   */
  dark: Shape[];
  /**
   * Drawn in place 3 and tested before `dark`, so red wins where they overlap.
   */
  red?: Shape[];
}

/** Shapes on a face of radius 1. */
const MOODS: Mood[] = [
  { words: 'happy smile سعيد heureux feliz', dark: [...OPEN, SMILE] },
  {
    words: 'laugh haha ضحك rire risa',
    dark: CLOSED,
    red: [(x, y) => y > 0.12 && Math.hypot(x, y - 0.12) < 0.48],
  },
  { words: 'wink غمزة clin guiño', dark: [OPEN[0]!, CLOSED[1]!, SMILE] },
  { words: 'sad حزين triste', dark: [...OPEN, bow(0.85, 0.45, -1)] },
  { words: 'surprise wow مفاجأة surprise sorpresa', dark: OPEN, red: [disc(0, 0.4, 0.2)] },
  { words: 'sleep tired نوم sommeil sueño', dark: [...CLOSED, bar(0, 0.42, 0.16)] },
  {
    words: 'love heart حب amour amor',
    dark: [SMILE],
    red: both((cx) => (x, y) => {
      // Moves the eye to the origin, enlarges it six times and turns y upwards, as the heart curve
      // on the next line expects. The eye's centre gives (-1)³, below 0, and so is inside.
      const [u, v] = [(x - cx) * 6, -(y + 0.2) * 6];
      return (u * u + v * v - 1) ** 3 - u * u * v ** 3 < 0;
    }),
  },
  {
    words: 'cool sunglasses رائع cool genial',
    dark: [...both((cx) => bar(cx, -0.18, 0.26, 0.14)), bar(0, -0.24, 0.5, 0.04), SMILE],
  },
  {
    words: 'angry غاضب colère enfado',
    dark: [
      ...OPEN,
      ...both((cx) => (x, y) => Math.abs(x - cx) < 0.2 && Math.abs(y + 0.42 + x * cx * 1.4) < 0.05),
      bow(0.85, 0.45, -1),
    ],
  },
  { words: 'thinking hmm تفكير réflexion pensar', dark: [...OPEN, bar(0.12, 0.42, 0.24)] },
];
const HUES = [45, 12, 190, 105];

/** The number of different faces. */
export const FACES = MOODS.length * HUES.length;
/**
 * The mood changes fastest and the hue every ten faces: 23 is mood 3, sad, with hue 190. Adding a
 * mood or changing their order gives existing numbers another face.
 */
const moodOf = (n: number) => MOODS[n % MOODS.length]!;
/**
 * Matches any part of the text and minds the case: 'hap' finds the happy face, 'Happy' does not,
 * and an empty string matches them all.
 */
export const faceMeans = (n: number, wanted: string) => moodOf(n).words.includes(wanted);

/**
 * The order must match what `face` returns: 0 background, 1 skin, 2 dark, 3 red. Numbers from
 * `FACES` up start again with the first hue.
 */
const coloursOf = (n: number): readonly Rgb[] => [
  [255, 255, 255],
  colour(HUES[Math.floor(n / MOODS.length) % HUES.length]!, 1, 0.6),
  [60, 40, 20],
  colour(350, 0.8, 0.55),
];

/**
 * The result maps a pixel to a palette index. `lift` is in pixels and negative values raise the
 * face. The radius of 0.42 leaves 0.08 of the size free on each side, exactly the height of the
 * hop in `hoppingFace`.
 */
function face(n: number, size: number, lift = 0) {
  const { dark, red = [] } = moodOf(n);
  const r = size * 0.42;
  return (px: number, py: number) => {
    const x = (px - size / 2) / r;
    const y = (py - size / 2 - lift) / r;
    if (x * x + y * y > 1) return 0;
    if (red.some((shape) => shape(x, y))) return 3;
    return dark.some((shape) => shape(x, y)) ? 2 : 1;
  };
}

/** Makes the first colour transparent. */
function cutOut(drawn: Buffer): Buffer {
  // Steps back 4 bytes from the type to the chunk's length, where the chunk really begins. The
  // transparency chunk has to stand between the palette and the pixels.
  const picture = drawn.indexOf('IDAT', 0, 'latin1') - 4;
  // One alpha byte for place 0; PNG treats the places not listed as opaque.
  const clear = chunk('tRNS', Buffer.from([0]));
  return Buffer.concat([drawn.subarray(0, picture), clear, drawn.subarray(picture)]);
}

export const sticker = (n: number, size = 256): Buffer =>
  cutOut(png(size, size, coloursOf(n), face(n, size)));

/** A GIF of a hopping face, uncompressed: a clear code every 100 codes keeps them 9 bits wide. */
export function hoppingFace(n: number, size = 120): Buffer {
  // Sizes are written as a low byte and a zero, so `size` must not exceed 255. The flag byte 0xf7
  // announces 256 colours, hence the padding of the four real ones with 252 empty ones. The
  // NETSCAPE block with count 0 repeats the animation without end.
  const parts = [
    Buffer.from('GIF89a', 'latin1'),
    Buffer.from([size, 0, size, 0, 0xf7, 0, 0]),
    Buffer.concat([Buffer.from(coloursOf(n).flat()), Buffer.alloc(252 * 3)]),
    Buffer.from([0x21, 0xff, 11]),
    Buffer.from('NETSCAPE2.0\x03\x01\x00\x00\x00', 'latin1'),
  ];
  // Ten frames of 7 hundredths of a second each. A frame covers the full picture, so it can simply
  // be drawn over the last.
  for (let frame = 0; frame < 10; frame += 1) {
    // Half a sine wave: frame 0 is on the ground, frame 5 is highest, at 9.6 pixels for size 120,
    // and the next round picks up where frame 10 would be.
    const at = face(n, size, -Math.sin((frame / 10) * Math.PI) * size * 0.08);
    parts.push(
      Buffer.from([0x21, 0xf9, 4, 4, 7, 0, 0, 0, 0x2c, 0, 0, 0, 0, size, 0, size, 0, 0, 8]),
    );
    const codes: number[] = [];
    for (let i = 0; i < size * size; i += 1) {
      // 256 resets the decoder's table, which starts at 258 entries and grows by about one a code.
      // After 100 codes it is still far below 512, where codes would widen to 10 bits.
      if (i % 100 === 0) codes.push(256);
      codes.push(at(i % size, Math.floor(i / size)));
    }
    // 257 marks the end of the picture.
    codes.push(257);
    const bytes = Buffer.alloc(Math.ceil((codes.length * 9) / 8));
    codes.forEach((code, i) => {
      // Code i starts at bit 9i, lowest bits first: code 3 starts at bit 27, which is byte 3,
      // shift 3.
      const [place, shift] = [(i * 9) >> 3, (i * 9) & 7];
      // ORs into the byte because the previous code may have left its high bits there. Nine bits
      // shifted by at most 7 fit in two bytes, and the second is still untouched, so the next line
      // may simply assign it.
      bytes[place] = bytes[place]! | ((code << shift) & 255);
      if (place + 1 < bytes.length) bytes[place + 1] = (code << shift) >> 8;
    });
    // GIF data comes in blocks of at most 255 bytes, as the length in front of each is a single
    // byte.
    for (let from = 0; from < bytes.length; from += 255) {
      const block = bytes.subarray(from, from + 255);
      parts.push(Buffer.from([block.length]), block);
    }
    // A block of length 0 ends the frame's data.
    parts.push(Buffer.from([0]));
  }
  return Buffer.concat([...parts, Buffer.from([0x3b])]);
}

/** Shapes of the custom emoji, within -1 to 1. */
const SIGNS = {
  // The limit on the radius swings between 0.32 and 0.92 five times around. Measuring the angle
  // from `-y` turns one point straight up.
  star: (x, y) => Math.hypot(x, y) < 0.62 + 0.3 * Math.cos(5 * Math.atan2(x, -y)),
  // y points down here, so the last term is added where the heart curve is usually written with a
  // minus.
  heart: (x, y) => (1.6 * x * x + (y - 0.1) ** 2 * 1.6 - 0.8) ** 3 + 3 * x * x * y ** 3 < 0,
  flower: (x, y) => Math.hypot(x, y) < 0.68 + 0.2 * Math.cos(6 * Math.atan2(x, y)),
  // A disc with another one, shifted right and up, taken out of it.
  moon: (x, y) => Math.hypot(x, y) < 0.85 && Math.hypot(x - 0.4, y + 0.2) > 0.7,
  // A disc with a triangle on top. The tip is at y = -0.85, and at y = 0.3 the half width is
  // 0.483, nearly the disc's radius of 0.5.
  drop: (x, y) => Math.hypot(x, y - 0.3) < 0.5 || (y < 0.3 && Math.abs(x) < (y + 0.85) * 0.42),
  // Two slanted halves set 0.44 apart at y = 0. Each is 0.48 wide there, so they still overlap by
  // 0.04 and the bolt stays in one piece.
  bolt: (x, y) => Math.abs(x + y * 0.35 + (y > 0 ? -0.22 : 0.22)) < 0.24 && Math.abs(y) < 0.85,
} satisfies Record<string, Shape>;
/**
 * `satisfies` checks the shapes yet keeps the exact keys, so this is the union of the six names
 * and not just string.
 */
export type Sign = keyof typeof SIGNS;

export function emojiPicture(sign: Sign, hue: number, size = 160): Buffer {
  const colours = [[255, 255, 255] as const, colour(hue, 0.85, 0.55), colour(hue, 0.8, 0.42)];
  const isInside: Shape = SIGNS[sign];
  const at = (px: number, py: number) => {
    const [x, y] = [(px / size) * 2 - 1, (py / size) * 2 - 1];
    if (!isInside(x, y)) return 0;
    // Testing a point 1.18 times farther out is like testing a smaller copy of the sign. Points
    // that fall out of the copy form the darker rim: the star at (0, -0.85) is inside, but at
    // -1.003 it is not, so it gets place 2.
    return isInside(x * 1.18, y * 1.18) ? 1 : 2;
  };
  return cutOut(png(size, size, colours, at));
}
