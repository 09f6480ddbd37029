/*
 * Builds small films byte by byte, runs eraseLocation on them and compares the whole file
 * afterwards. Boxes holding a place become free boxes of equal length; files that can't be parsed
 * stay as they were.
 */
import fs from 'node:fs';
import { fileURLToPath } from 'node:url';
import { eraseLocation } from '@/lib/video-location';
import { contentOf, picked } from '../store/writing-phone';

const PLACE = '+48.8577+002.2951+035.000/';

/**
 * One box of an MP4 or MOV file. Long ones, such as a long video's pictures, have a 64-bit size.
 */
function box(kind: string, content: string, isLong = false): string {
  const head = Buffer.alloc(isLong ? 16 : 8);
  // A 32-bit size of 1 announces the 64-bit one after the kind. Only its low half is written, at
  // byte 12; the high half stays zero.
  head.writeUInt32BE(isLong ? 1 : head.length + content.length);
  head.write(kind, 4, 'latin1');
  if (isLong) head.writeUInt32BE(head.length + content.length, 12);
  return head.toString('latin1') + content;
}

const film = (udta: string, meta: string) =>
  box('ftyp', 'qt  ') +
  box('mdat', 'pictures', true) +
  box('moov', box('mvhd', 'times') + udta + box('trak', 'where the pictures are') + meta);

test('a video’s location is erased, and no other byte moves', async () => {
  const uri = picked('holiday.mov', '');
  const path = fileURLToPath(uri);
  // With latin1 each character is one byte, so \xa9 and the size bytes survive.
  fs.writeFileSync(path, film(box('udta', box('\xa9xyz', PLACE)), box('meta', PLACE)), 'latin1');
  await eraseLocation(uri);
  // PLACE has 26 characters, so udta takes 8 + 8 + 26 = 42 bytes, as does a free box with 34
  // zeros.
  const empty = (length: number) => box('free', '\0'.repeat(length));
  const expected = film(empty(8 + PLACE.length), empty(PLACE.length));
  expect(fs.readFileSync(path, 'latin1')).toBe(expected);
});

// The last sample's header claims 11 bytes, but only 9 are left.
test.each(['', 'no film', box('moov', 'spoilt'), box('mdat', 'cut').slice(0, 9)])(
  'a file that isn’t a valid video stays unchanged: %j',
  async (content) => {
    const uri = picked('other.mp4', content);
    await eraseLocation(uri);
    expect(contentOf(uri)).toBe(content);
  },
);
