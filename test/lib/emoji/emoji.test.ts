/*
 * Tests custom emoji in texts, from the draft to the drawn parts, and the lookups of built-in
 * emoji, pictures and reactions. A draft puts marks in the text; `encode` turns them into
 * positions for sending, `load` does the reverse for editing, and `splitEnts` cuts a received text
 * into parts.
 */
import {
  EmojiMarks,
  emojiUrl,
  findEmoji,
  getOfficialEmoji,
  officialXml,
  onlyEmoji,
  reactionCustomId,
  rememberEmoji,
  splitEnts,
  stripMarks,
} from '@/lib/emoji';
import type { TextEntityRecord } from '@/lib/records';

const ent = (o: number, l: number, e = 'cat_p'): TextEntityRecord => ({ o, l, e });
const at = (e: string, alt: string) => ({ e, alt });

// Positions count UTF-16 units: 🙂 takes two, so in `a🙂b🙂` the emoji start at 1 and 4. An entry
// that overlaps an earlier one, leaves the text or has an invalid id is dropped, and its text
// stays plain.
test.each<[string, string, TextEntityRecord[] | undefined, unknown[]]>([
  ['no emoji', 'ab📈', undefined, ['ab📈']],
  ['an emoji at the end', 'ab📈', [ent(2, 2)], ['ab', at('cat_p', '📈')]],
  [
    'emoji in any order',
    'a🙂b🙂',
    [ent(4, 2), ent(1, 2)],
    ['a', at('cat_p', '🙂'), 'b', at('cat_p', '🙂')],
  ],
  ['two emoji at the same place', '🙂', [ent(0, 2, 'aa'), ent(0, 2, 'bb')], [at('aa', '🙂')]],
  [
    'an emoji that starts inside another',
    'abcd',
    [ent(0, 3), ent(2, 2)],
    [at('cat_p', 'abc'), 'd'],
  ],
  ['an emoji past the end', 'abc', [ent(1, 9)], ['abc']],
  ['an emoji before the start', 'abc', [ent(-1, 2), ent(2, -1)], ['abc']],
  ['an invalid id', 'abc', [ent(0, 1, '../../me'), ent(1, 1, 'A')], ['abc']],
])('splits a text: %s', (_, text, ents, parts) => {
  // The entries belong to the caller, so sorting them in place would fail here.
  const before = JSON.stringify(ents);
  expect(splitEnts(text, ents)).toEqual(parts);
  expect(JSON.stringify(ents)).toBe(before);
});

// Up to three emoji count, with white space between them; a fourth, a letter or a lack of emoji
// makes it false.
test.each([
  [true, ['🙂', ' ', '🙂', '\n', '🙂']],
  [false, ['🙂', '🙂', '🙂', '🙂']],
  [false, ['🙂', 'a']],
  [false, [' ']],
])('a text of emoji is drawn big: %s, for %j', (isBig, signs) => {
  expect(onlyEmoji(signs.map((sign) => (sign === '🙂' ? at('cat_p', sign) : sign)))).toBe(isBig);
});

const altOf = (id: string) => (id.startsWith('cat') ? '🙂' : findEmoji(id)?.alt);
const cat = { id: 'cat_p', alt: '🙂' };

test('a text with custom emoji is sent as plain text with their positions', () => {
  const draft = new EmojiMarks();
  const written = `  hi ${draft.token(cat)}`;
  expect(draft.has(written)).toBe(true);
  expect(stripMarks(written)).toBe('  hi 🙂');
  // The emoji stands at 5 in the plain text; `encode` trims the two leading spaces, which moves it
  // to 3.
  expect(draft.encode(written, altOf)).toEqual({ text: 'hi 🙂', ents: [ent(3, 2)] });
  // the emoji was deleted and another sign stands there now
  expect(draft.encode(written.replace('🙂', 'x'), altOf)).toEqual({ text: 'hi x', ents: [] });
  // a mark of another draft
  expect(new EmojiMarks().encode(written, altOf)).toEqual({ text: 'hi 🙂', ents: [] });
});

test('a draft marks up to 240 custom emoji; the next ones stay plain', () => {
  const draft = new EmojiMarks();
  const tokens = Array.from({ length: 241 }, (_, n) => draft.token({ id: `cat_${n}`, alt: '🙂' }));
  expect(tokens[240]).toBe('🙂');
  // An emoji that already has a mark gets the same one again, even when the draft is full.
  expect(draft.token({ id: 'cat_7', alt: '🙂' })).toBe(tokens[7]);
  const { text, ents } = draft.encode(tokens.join(''), altOf);
  // 241 signs of two units make 482; the last one has no entry.
  expect([text.length, ents.length, ents[239]?.e]).toEqual([482, 240, 'cat_239']);
});

test('an edited message keeps its custom emoji, even unknown ones', () => {
  const text = 'up 📈 and 🐈🐈, 📈!';
  const ents = [ent(3, 2, 's_bull'), ent(10, 2), ent(12, 2, 'dog_w'), ent(16, 2, 's_bull')];
  const draft = new EmojiMarks();
  // The draft already holds a mark, which the loaded ones must not collide with.
  draft.token(cat);
  const loaded = draft.load(text, ents.toReversed());
  expect(stripMarks(loaded)).toBe(text);
  // The lookup knows no emoji here, yet the entries survive, back in the order of the text.
  expect(draft.encode(loaded, () => undefined)).toEqual({ text, ents });
});

test('built-in emoji are complete drawings, and a remembered one replaces them', () => {
  expect(getOfficialEmoji()).toHaveLength(10);
  for (const { id, xml = '', name } of getOfficialEmoji()) {
    expect([xml, officialXml(id)]).toEqual([expect.stringMatching(/^<svg .*<\/svg>$/), xml]);
    expect(name).not.toBe('');
  }
  expect(findEmoji('s_fire')?.alt).toBe('🔥');
  rememberEmoji([{ id: 's_fire', name: 'Mine', alt: '🧯' }]);
  expect(findEmoji('s_fire')?.alt).toBe('🧯');
  expect([officialXml('cat_p'), officialXml('s_none')]).toEqual([null, null]);
});

// The letter after the underscore picks the extension; one without a meaning, as in `cat_7`, gives
// png.
test.each([
  ['cat_w', 'webp'],
  ['cat_p', 'png'],
  ['cat_g', 'gif'],
  ['cat_j', 'jpg'],
  ['cat_7', 'png'],
])('the picture of %s is a %s', (id, extension) => {
  expect(emojiUrl(id)).toMatch(new RegExp(`/m/e/${id}\\.${extension}$`));
});

test.each([
  [':s_bull:', 's_bull'],
  [':Bull:', null],
  [':a:', null],
  ['👍', null],
  ['x:ab:', null],
])('the reaction %s is the emoji %s', (key, id) => {
  expect(reactionCustomId(key)).toBe(id);
});
