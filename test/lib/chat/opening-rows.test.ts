/*
 * Checks how many timeline rows are rendered first on a screen of 390 by 700. Messages become rows
 * through buildTimelineRows, and openingRows then splits them around an opening index into those
 * above and those below. The counts have loose bounds, while the places of the rows are checked
 * exactly.
 */
import type { MessageRecord } from '@/lib/records';
import { openingRows } from '@/ui/chat/opening-rows';
import { buildTimelineRows, type TimelineRow } from '@/ui/chat/timeline-rows';
import { aMessage } from '../../records';

const rowsOf = (messages: MessageRecord[]) =>
  buildTimelineRows({
    messages,
    blocked: new Set(),
    hidden: undefined,
    chat: { role: 'member' },
    me: null,
    firstUnread: undefined,
    anchored: false,
  });
const many = (draft: (index: number) => Partial<MessageRecord>) =>
  rowsOf(Array.from({ length: 200 }, (_, index) => aMessage({ seq: index + 1, ...draft(index) })));
/**
 * The texts run from 0 to 29 words and then start again, so the rows differ in length.
 */
const rows = many((index) => ({ text: 'words '.repeat(index % 30) }));
const phone = { width: 390, height: 700 };
/**
 * indexOf compares by identity, so a copied row would show up as -1.
 */
const places = (some: readonly TimelineRow[]) => some.map((row) => rows.indexOf(row));

test('a timeline opened at its end renders only the last rows that fit', () => {
  const { above, below } = openingRows(rows, rows.length, phone);
  expect(below).toEqual([]);
  // No gap is allowed: 12 rows out of 200 would have the places 188 to 199.
  expect(places(above)).toEqual(
    Array.from(above, (_, index) => rows.length - above.length + index),
  );
  expect(above.length).toBeGreaterThan(5);
  expect(above.length).toBeLessThan(20);
});

test('a timeline of pictures renders fewer rows', () => {
  const pictures = many(() => ({ kind: 'image', text: '', local_uri: 'file:///photo.jpg' }));
  expect(openingRows(pictures, 200, phone).above.length).toBeLessThan(8);
});

test('a timeline opened at a row renders the rows below it and one above', () => {
  const { above, below } = openingRows(rows, 100, phone);
  expect(places(above)).toEqual([99]);
  expect(places(below)[0]).toBe(100);
  expect(below.length).toBeLessThan(20);
});

test('rows above fill the room left below the last row', () => {
  const { above, below } = openingRows(rows, rows.length - 1, phone);
  expect(below).toHaveLength(1);
  expect(above.length).toBeGreaterThan(4);
  expect(openingRows(rows.slice(0, 2), 0, phone)).toEqual({ above: [], below: rows.slice(0, 2) });
});
