/*
 * Checks two sets of helpers: one turns a touch on the font size slider into a step, the other
 * returns folder lists after a move or a save.
 */
import { moved, withFolder } from '@/ui/settings/folders/folder-list';
import { stepAt } from '@/ui/settings/font-size/step-at';

// Seven steps have six gaps: 0.24 × 6 = 1.44 rounds to step 1, 0.26 × 6 = 1.56 to step 2. Right to
// left mirrors the ends.
test.each([
  [0, false, 0],
  [1, false, 6],
  [0.24, false, 1],
  [0.26, false, 2],
  [1, true, 0],
  [0, true, 6],
])('a touch at %s of the slider (right to left: %s) selects step %s of 7', (part, isRtl, step) => {
  expect(stepAt(part, 7, isRtl)).toBe(step);
});

const folders = ['a', 'b', 'c'].map((id) => ({ id, name: id, chats: ['lobby'] }));
const order = (list: { id: string }[]) => list.map(({ id }) => id).join('');

test('folders move by one place and stop at the ends', () => {
  expect(order(moved(folders, 'b', -1))).toBe('bac');
  expect(order(moved(folders, 'b', 1))).toBe('acb');
  expect(order(moved(folders, 'a', -1))).toBe('abc');
  expect(order(moved(folders, 'c', 1))).toBe('abc');
});

test('a saved folder keeps its place, a new one comes last', () => {
  // The name is trimmed first and then cut to 20 characters, so the leading blank doesn't use up
  // one of them.
  expect(withFolder(folders, { ...folders[1]!, name: ' Trading and everything else ' })[1]).toEqual(
    {
      id: 'b',
      name: 'Trading and everythi',
      chats: ['lobby'],
    },
  );
  expect(order(withFolder(folders, { id: 'd', name: 'd', chats: [] }))).toBe('abcd');
});
