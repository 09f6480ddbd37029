/*
 * Checks the functions that decide how a message bubble looks, mostly with tables of cases: which
 * parts it shows, the size of emoji and pictures, the label of a file and the shape of its
 * corners. The message cases lay a few fields over the record from aMessage, whose own text stays
 * unless a case replaces it. The last test follows a picture through its failed attempts, passing
 * the load state from one function to the next.
 */
import type { MessageRecord } from '@/lib/records';
import {
  afterError,
  FIRST_LOAD,
  isDirectLoad,
  nextCycle,
  nextTry,
  retryDelay,
  triesThumb,
} from '@/ui/message/image-loading';
import { bigEmoji, fileTag, hasText, tileHeight, viewOf } from '@/ui/message/message-parts';
import { inLanguage } from '../../in-language';
import { aMessage } from '../../records';

const file = { key: 'c/1/a' };

// The last column is the view, followed by "text" if the message also has words to show. Cases
// about media alone set the text to an empty string, because the default record brings a text with
// it.
test.each<[string, Partial<MessageRecord>, string]>([
  ['a text', {}, 'text'],
  ['a hidden text', { hidden: true }, ''],
  ['a deleted message', { kind: 'deleted', text: 'gone' }, ''],
  ['a picture with words', { kind: 'image', media: file }, 'image text'],
  ['a hidden picture', { kind: 'image', media: file, hidden: true }, 'image'],
  ['a picture on its way', { kind: 'image', text: '', local_uri: 'file:///a.jpg' }, 'image'],
  ['a picture without a file', { kind: 'image', text: '', media: {} }, ''],
  ['an expired picture', { kind: 'image', text: '', media: { ...file, expired: true } }, 'image'],
  ['an expired file', { kind: 'file', text: '', media: { ...file, expired: true } }, ''],
  [
    'a new video',
    { kind: 'video', text: '', media: { ...file, video_state: 'processing' } },
    'video in preparation',
  ],
  [
    'a video as it was sent',
    { kind: 'video', text: '', media: { ...file, video_state: 'original' } },
    'video',
  ],
  ['a sticker', { kind: 'sticker', text: '', media: { url: 'https://x.org/s.webp' } }, 'gif'],
  ['a hidden gif', { kind: 'gif', media: { url: 'https://x.org/a.gif' }, hidden: true }, ''],
  ['an advertisement', { kind: 'promo', text: '📣 Club', media: { chat_id: 'c' } }, 'promo'],
  [
    'an advertisement with a word',
    { kind: 'promo', text: 'Look', media: { chat_id: 'c' } },
    'promo text',
  ],
  ['a hidden lesson', { kind: 'lesson', hidden: true, media: { lesson_id: 'l' } }, ''],
  ['a poll', { kind: 'poll', text: 'When?', poll: {} as never }, 'poll'],
])('%s shows its parts', (_, fields, parts) => {
  const message = aMessage(fields);
  // An absent view or text is filtered out before joining, so a plain text gives "text" without a
  // leading space, and a message that shows nothing gives an empty string.
  expect([viewOf(message), hasText(message) && 'text'].filter(Boolean).join(' ')).toBe(parts);
});

/**
 * Offsets count UTF-16 units. 📈 takes two of them, so after one space the second emoji starts at 3
 * and the third at 6.
 */
const emoji = (...places: number[]) => places.map((o) => ({ o, l: 2, e: 's_bull' }));

// Spaces between the emoji don't matter, but a word or an emoji without an entity leaves the text
// at its usual size, and so does a picture above it.
test.each<[string, Partial<MessageRecord>, number | undefined]>([
  ['one', { text: '📈', ents: emoji(0) }, 60],
  ['two and a space', { text: '📈 📈', ents: emoji(0, 3) }, 60],
  ['three and two spaces', { text: '📈 📈 📈', ents: emoji(0, 3, 6) }, 44],
  ['a word beside it', { text: 'up 📈', ents: emoji(3) }, undefined],
  ['a plain emoji', { text: '📈' }, undefined],
  ['under a picture', { kind: 'image', text: '📈', ents: emoji(0) }, undefined],
  ['hidden', { text: '📈', ents: emoji(0), hidden: true }, undefined],
])('the size of custom emoji: %s', (_, fields, size) => {
  expect(bigEmoji(aMessage(fields))?.size).toBe(size);
});

// The width is 250 and the height follows the proportions: 250 × 1000 / 1600 = 156.25. Without a
// known size the ratio given as otherwise is used. The last two would be 5 and 12,500 high, and
// are held to the limits 120 and 340.
test.each([
  [1600, 1000, 156.25],
  [0, 0, 250],
  [5000, 100, 120],
  [100, 5000, 340],
])('a picture of %s × %s is %s high', (w, h, height) => {
  expect(tileHeight(250, { w, h, otherwise: 1 }, 120, 340)).toBe(height);
});

// The label comes from what follows the last dot, or from the name itself if it has no dot, in
// capitals and cut to four letters.
test.each([
  ['notes.pdf', 'PDF'],
  ['README', 'READ'],
  ['logs.tar.gz', 'GZ'],
  ['a.markdown', 'MARK'],
])('%s is labelled %s', (name, tag) => {
  expect(fileTag(name)).toBe(tag);
});

// Start and end change sides in a right-to-left language. Naming the opposite corner for Arabic
// therefore keeps the small corner of one's own bubbles at the bottom right in both languages, and
// that of others at the bottom left.
test.each([
  ['en', true, 'borderBottomEndRadius'],
  ['en', false, 'borderBottomStartRadius'],
  ['ar', true, 'borderBottomStartRadius'],
  ['ar', false, 'borderBottomEndRadius'],
])('bubbles don’t mirror: %s, own: %s', (language, mine, corner) => {
  // Required inside the callback, since the module imported at the top was loaded before any of
  // these languages was chosen.
  const { boxCorners } = inLanguage(
    language,
    () => require('@/ui/message/message-parts') as typeof import('@/ui/message/message-parts'),
  );
  expect(boxCorners(16, mine, true)).toEqual({ borderRadius: 16, [corner]: 4 });
  expect(boxCorners(16, mine, false)).toEqual({ borderRadius: 16 });
});

// Both lists have four attempts, so a failed thumbnail uses up one of them. The large picture then
// follows at once, and the later pauses are the same as without a thumbnail.
test.each([
  [
    false,
    ['large', 'large direct after 1500', 'large direct after 3000', 'large direct after 4500'],
  ],
  [true, ['small', 'large after 0', 'large direct after 3000', 'large direct after 4500']],
])('a picture that fails is retried, with a thumbnail: %s', (hasThumb, attempts) => {
  const tries = (first: typeof FIRST_LOAD) => {
    const seen: string[] = [];
    let pause = '';
    for (let load = first; load.phase !== 'failed'; load = nextTry(load)) {
      const size = triesThumb(load, hasThumb) ? 'small' : 'large';
      seen.push(`${size}${isDirectLoad(load, hasThumb) ? ' direct' : ''}${pause}`);
      // The pause is read from the state after the error, but belongs to the attempt that follows,
      // so it is added to the next entry. Leaving the loop here keeps nextTry from being given a
      // load that has failed for good.
      load = afterError(load);
      if (load.phase === 'failed') break;
      pause = ` after ${retryDelay(load, hasThumb)}`;
    }
    return seen;
  };
  expect(tries(FIRST_LOAD)).toEqual(attempts);
  // A new cycle skips the thumbnail and starts with a direct load, whether there is a thumbnail or
  // not.
  expect(tries(nextCycle(FIRST_LOAD))).toEqual([
    'large direct',
    'large direct after 1500',
    'large direct after 3000',
    'large direct after 4500',
  ]);
});
