/*
 * Builds pictures, sound and documents byte by byte in memory, with zlib as the only help.
 * `landscape` and `badge` work out a small palette and a function from point to palette index,
 * which `png` turns into rows and wraps with `chunk`. `voiceNote` and `waveform` both sample
 * `loudness`, so the bars drawn for a note match its sound when seed and length are the same. No
 * randomness is involved: the same arguments draw the same content again. Seeds should be whole
 * numbers from 0 up, since they are used to index lists.
 */
import { deflateSync } from 'node:zlib';

/**
 * Red, green and blue, each a whole number from 0 to 255, because `png` writes them straight into
 * bytes.
 */
export type Rgb = readonly [number, number, number];

/**
 * The CRC-32 remainder of each byte value, so that `chunk` can work a byte at a time instead of a
 * bit at a time.
 */
const CRC = Array.from({ length: 256 }, (_, n) => {
  let c = n;
  // Shifts out the lowest bit and applies the polynomial when that bit was 1. For n = 128 seven
  // shifts leave 1, and the eighth step gives 0xedb88320.
  for (let k = 0; k < 8; k += 1) c = c & 1 ? 0xedb88320 ^ (c >>> 1) : c >>> 1;
  // XOR yields signed 32-bit numbers; this makes the entry unsigned.
  return c >>> 0;
});

/**
 * Frames data as a PNG chunk: 4 bytes of length, 4 of type, the data, 4 of checksum, hence the 12
 * extra bytes. The type must be four Latin characters, and empty data is fine, as for IEND. The
 * length field counts the data alone.
 */
export function chunk(type: string, data: Buffer): Buffer {
  const out = Buffer.alloc(data.length + 12);
  out.writeUInt32BE(data.length, 0);
  out.write(type, 4, 'latin1');
  data.copy(out, 8);
  // PNG's checksum starts with all bits set and is inverted at the end.
  let crc = ~0;
  // Starts at 4 because the checksum covers type and data but not the length.
  for (let i = 4; i < data.length + 8; i += 1) crc = CRC[(crc ^ out[i]!) & 255]! ^ (crc >>> 8);
  // Without `>>> 0` the inverted value could be negative, which `writeUInt32BE` refuses.
  out.writeUInt32BE(~crc >>> 0, data.length + 8);
  return out;
}

/** A PNG of at most 256 colours; `at` returns the index of the colour at a point. */
export function png(
  w: number,
  h: number,
  colours: readonly Rgb[],
  at: (x: number, y: number) => number,
) {
  const head = Buffer.alloc(13);
  head.writeUInt32BE(w, 0);
  head.writeUInt32BE(h, 4);
  // Eight bits a pixel, colour type 3 for a palette. The last three bytes stay 0: standard
  // compression and filtering, no interlacing.
  head.set([8, 3], 8);
  // Each row begins with a filter byte, left at 0 for no filter, hence `w + 1`. With w = 900, the
  // pixel at x = 0, y = 1 lands at 902, just after the filter byte at 901.
  const rows = Buffer.alloc((w + 1) * h);
  for (let y = 0; y < h; y += 1)
    for (let x = 0; x < w; x += 1) rows[y * (w + 1) + x + 1] = at(x, y);
  // The order is fixed by the format: IHDR first, the palette before the pixels, IEND last.
  // `cutOut` in faces.ts relies on the palette directly preceding IDAT.
  return Buffer.concat([
    Buffer.from('\x89PNG\r\n\x1a\n', 'latin1'),
    chunk('IHDR', head),
    chunk('PLTE', Buffer.from(colours.flat())),
    chunk('IDAT', deflateSync(rows, { level: 3 })),
    chunk('IEND', Buffer.alloc(0)),
  ]);
}

/** Converts a colour: hue 0 to 360, the others 0 to 1. */
export function colour(hue: number, saturation: number, light: number): Rgb {
  // The usual HSL formula, with offsets 0, 8 and 4 for red, green and blue. The remainder by 12
  // lets a hue run past 360, as the sums in `landscape` and `badge` can. `colour(45, 1, 0.6)`
  // gives k = 1.5, 9.5 and 5.5, and so 255, 204 and 51.
  const part = (n: number) => {
    const k = (n + hue / 30) % 12;
    const value =
      light - saturation * Math.min(light, 1 - light) * Math.max(-1, Math.min(k - 3, 9 - k, 1));
    return Math.round(value * 255);
  };
  return [part(0), part(8), part(4)];
}

/** The hues of sky and land at noon, at sunset, at night... */
const TIMES = [
  [205, 150],
  [22, 265],
  [232, 215],
  [330, 250],
  [190, 95],
  [42, 20],
] as const;

/** Sky, sun and hills; the seed decides the time of day and the shape of the land. */
export function landscape(seed: number, w = 900, h = 600): Buffer {
  const [hue, land] = TIMES[seed % TIMES.length]!;
  // Palette places 0 to 47, from light 0.42 at the top of the sky up to 0.89 near the land.
  const sky = Array.from({ length: 48 }, (_, i) => colour(hue + i / 4, 0.7, 0.42 + i / 100));
  // Places 48 to 51, back to front, each nearer hill darker. The sun follows at 52.
  const hills = [0.46, 0.36, 0.26, 0.17].map((light) => colour(land, 0.32, light));
  // The seed moves the sun sideways between 0.2 and 0.79 of the width.
  const sun = { x: w * (0.2 + ((seed * 29) % 60) / 100), y: h * 0.35, r: h * 0.09 };
  // Each nearer ridge sits 0.12 of the height lower; one slow and one fast wave shift it by at
  // most 0.075.
  const ridge = (x: number, i: number) =>
    h * (0.5 + i * 0.12) +
    Math.sin((x / w) * (5 + i * 2) + seed + i * 2) * h * 0.06 +
    Math.sin((x / w) * (17 + i * 5) + seed * 3) * h * 0.015;
  // Ridges depend on x alone, so they are computed once for each column rather than for each
  // pixel.
  const ridges = Array.from({ length: w }, (_, x) => hills.map((_hill, i) => ridge(x, i)));
  return png(w, h, [...sky, ...hills, colour(hue + 50, 0.9, 0.88)], (x, y) => {
    // Tests the nearest hill first, so that it covers those behind it. The sun comes after the
    // hills and can set behind them.
    for (let i = hills.length - 1; i >= 0; i -= 1) if (y >= ridges[x]![i]!) return 48 + i;
    if ((x - sun.x) ** 2 + (y - sun.y) ** 2 < sun.r ** 2) return 52;
    // The back ridge lies no lower than 0.575 of the height, so the visible sky runs through
    // shades 0 to 40. The cap keeps a sky index from running into the hill colours at 48.
    return Math.min(47, Math.floor((y / h) * 70));
  });
}

/** A pattern of rings, for people and communities. */
export function badge(seed: number, size = 240): Buffer {
  // 67 and 360 share no factor, so 360 seeds in a row get different hues.
  const hue = (seed * 67) % 360;
  const colours = [0.32, 0.46, 0.6, 0.74].map((light, i) => colour(hue + i * 14, 0.55, light));
  // Shifts the centre of the rings to between 0.3 and 0.7 of the size, so neighbouring seeds look
  // different in shape too.
  const middle = [size * (0.3 + (seed % 5) / 10), size * (0.3 + (seed % 3) / 5)] as const;
  return png(size, size, colours, (x, y) => {
    const far = Math.hypot(x - middle[0], y - middle[1]);
    // Rings are a fifth of the size wide, and everything beyond the third belongs to the last
    // colour. An odd seed swaps 0 with 1 and 2 with 3, which stays within the four colours: at 110
    // of 240 pixels the ring is 2, or 3 for an odd seed.
    return Math.min(3, Math.floor((far / size) * 5)) ^ (seed % 2);
  });
}

/**
 * Pitches in hertz; `voiceNote` adds them to the phase as cycles a second.
 */
const NOTES = [262, 294, 330, 392, 440, 523];

/** How loud a voice note is at a point, 0 to 1: short words with pauses between them. */
const loudness = (seed: number, second: number) =>
  Math.max(0, Math.sin(second * 7 + seed) * 0.6 + Math.sin(second * 2.3 + seed * 2) * 0.4);

/** A hummed tune as a WAV file. */
export function voiceNote(seed: number, seconds: number): Buffer {
  // One byte for each sample, so this is also the number of bytes a second.
  const rate = 8000;
  const samples = Buffer.alloc(rate * seconds);
  // Counts cycles and carries over from note to note, so the wave does not jump when the pitch
  // changes.
  let phase = 0;
  for (let i = 0; i < samples.length; i += 1) {
    const second = i / rate;
    // A new note every half second. Seed 1 steps by 4 through the six notes: places 0, 4, 2, then
    // again, so 262, 440, 330.
    phase += NOTES[(Math.floor(second * 2) * (seed + 3)) % NOTES.length]! / rate;
    // 8-bit WAV samples are unsigned with silence at 128. A swing of at most 60 keeps them between
    // 68 and 188, within the byte.
    samples[i] = 128 + Math.sin(phase * 2 * Math.PI) * 60 * loudness(seed, second);
  }
  const head = Buffer.alloc(44);
  head.write('RIFF', 0, 'latin1');
  // The size of what follows these first 8 bytes: the other 36 bytes of the head and the samples.
  head.writeUInt32LE(36 + samples.length, 4);
  head.write('WAVEfmt ', 8, 'latin1');
  head.writeUInt32LE(16, 16);
  // 1 stands for plain uncompressed samples; the next field is one channel.
  head.writeUInt16LE(1, 20);
  head.writeUInt16LE(1, 22);
  head.writeUInt32LE(rate, 24);
  // Bytes a second, equal to `rate` only because a sample is one byte on one channel. More
  // channels or bits would change this field, the frame size at 32 and the bits at 34 together.
  head.writeUInt32LE(rate, 28);
  head.writeUInt16LE(1, 32);
  head.writeUInt16LE(8, 34);
  head.write('data', 36, 'latin1');
  head.writeUInt32LE(samples.length, 40);
  return Buffer.concat([head, samples]);
}

/** The forty bars that stand for a voice note. */
export const waveform = (seed: number, seconds: number): number[] =>
  Array.from({ length: 40 }, (_, i) =>
    Number((0.08 + 0.9 * loudness(seed, (i / 40) * seconds)).toFixed(2)),
  );

/** A one-page PDF with a few lines of Latin text. */
export function pdf(lines: string[]): Buffer {
  // Parentheses delimit strings in PDF and a backslash escapes, so these three get a backslash in
  // front: `a(b)` becomes `a\(b\)`. `T*` then moves down by the 22 points set with `TL`.
  const shown = lines.map((line) => `(${line.replace(/[()\\]/g, '\\$&')}) Tj T*`).join('\n');
  const stream = `BT /F1 16 Tf 22 TL 60 760 Td\n${shown}\nET`;
  // An object's number is its place in this list plus one, and references such as `4 0 R` count on
  // that order.
  const objects = [
    '<< /Type /Catalog /Pages 2 0 R >>',
    '<< /Type /Pages /Kids [3 0 R] /Count 1 >>',
    '<< /Type /Page /Parent 2 0 R /MediaBox [0 0 595 842] /Contents 4 0 R /Resources << /Font << /F1 5 0 R >> >> >>',
    `<< /Length ${stream.length} >>\nstream\n${stream}\nendstream`,
    '<< /Type /Font /Subtype /Type1 /BaseFont /Helvetica >>',
  ];
  let out = '%PDF-1.4\n';
  // Builds the file and its index in one pass. An index entry must be exactly 20 bytes, hence the
  // padding and the space before the line break.
  const places = objects.map((object, i) => {
    // Taken before the object is added, so it points at its start; the first is at 9, the length
    // of the header line.
    const at = out.length;
    out += `${i + 1} 0 obj\n${object}\nendobj\n`;
    return `${String(at).padStart(10, '0')} 00000 n \n`;
  });
  const table = out.length;
  // The two sixes are the five objects and the obligatory free entry 0, so another object changes
  // both.
  out += `xref\n0 6\n0000000000 65535 f \n${places.join('')}trailer\n<< /Size 6 /Root 1 0 R >>\nstartxref\n${table}\n%%EOF\n`;
  // Latin-1 writes one byte a character, which makes the string lengths used above true byte
  // offsets.
  return Buffer.from(out, 'latin1');
}
