/*
 * Checks the arithmetic behind the photo viewer's gestures: pinching, keeping a photo inside the
 * page, flying away, fading and opening from a thumbnail. All of it is plain functions of numbers,
 * so no screen is rendered.
 */
import {
  AT_REST,
  backdropOpacity,
  flightOf,
  heldInside,
  isZoomed,
  pinched,
  placeOver,
} from '@/ui/viewer/photo-hand';

const page = { width: 400, height: 800 };

// The size before is multiplied by the pinch and held between 1 and 5, so 2 × 4 = 8 becomes 5.
test.each([
  ['doubled', 1, 2, 2],
  ['below its size', 1, 0.3, 1],
  ['beyond the largest', 2, 4, 5],
])('the size of a photo pinched %s', (_, before, factor, scale) => {
  expect(pinched(AT_REST, before, factor, page).scale).toBe(scale);
});

test('an enlarged photo can’t be moved past its edges, not even while it shrinks', () => {
  // At double size 400 × 800 overhangs by 200 on the left and right and by 400 above and below,
  // which are the limits.
  const far = heldInside({ x: 900, y: -900, scale: 2 }, page);
  expect(far).toEqual({ x: 200, y: -400, scale: 2 });
  // 2 × 0.75 = 1.5 halves the overhang, so the offset is pulled in with it.
  expect(pinched(far, 2, 0.75, page)).toEqual({ x: 100, y: -200, scale: 1.5 });
});

test('a photo counts as enlarged only from 2 % on', () => {
  expect([1, 1.01, 1.02].map(isZoomed)).toEqual([false, false, true]);
});

// More than 130 of distance or 1100 of speed is needed. The side follows the drag, and the speed
// decides it only when nothing has moved.
test.each([
  ['a slow drag of 130', 130, 0, 0],
  ['a drag of 131', 131, 0, 900],
  ['an upward drag of 131', -131, 500, -900],
  ['a short flick', 20, 1101, 900],
  ['a flick that has not moved it yet', 0, -1101, -900],
  ['a flick back', 90, -1500, 900],
])('whether a photo flies away after %s', (_, y, speed, flight) => {
  expect(flightOf(y, speed)).toBe(flight);
});

test('the black backdrop fades with the drag, in both directions', () => {
  expect([0, 300, -300, 400].map((y) => Number(backdropOpacity(y).toFixed(2)))).toEqual([
    1, 0.15, 0.15, 0,
  ]);
});

test('a photo opens from the exact place of its thumbnail, cropped or not', () => {
  const photo = { w: 1600, h: 800 };
  // On the page it is 400 wide and 200 high, in the middle at 200, 400.
  const tile = { x: 50, y: 100, width: 100, height: 50 };
  // The tile's centre is 100, 125 and the page's is 200, 400, hence -100 and -275. The width
  // shrinks from 400 to 100.
  expect(placeOver(tile, photo, page)).toEqual({ x: -100, y: -275, scale: 0.25 });
  const square = { ...tile, height: 100 };
  // A square tile is filled by height, 100 of 200, and the sides are cropped.
  expect(placeOver(square, photo, page)).toMatchObject({ scale: 0.5 });
});
