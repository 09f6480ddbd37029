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

test.each([
  ['doubled', 1, 2, 2],
  ['below its size', 1, 0.3, 1],
  ['beyond the largest', 2, 4, 5],
])('a photo pinched %s', (_, before, factor, scale) => {
  expect(pinched(AT_REST, before, factor, page).scale).toBe(scale);
});

test('an enlarged photo is moved to its edges and no further, also while it shrinks', () => {
  const far = heldInside({ x: 900, y: -900, scale: 2 }, page);
  expect(far).toEqual({ x: 200, y: -400, scale: 2 });
  expect(pinched(far, 2, 0.75, page)).toEqual({ x: 100, y: -200, scale: 1.5 });
});

test('hardly larger is not enlarged', () => {
  expect([1, 1.01, 1.02].map(isZoomed)).toEqual([false, false, true]);
});

test.each([
  ['a slow drag of 130', 130, 0, 0],
  ['one of 131', 131, 0, 900],
  ['one of 131 upwards', -131, 500, -900],
  ['a short flick', 20, 1101, 900],
  ['a flick that has not moved it yet', 0, -1101, -900],
  ['a flick back', 90, -1500, 900],
])('%s', (_, y, speed, flight) => {
  expect(flightOf(y, speed)).toBe(flight);
});

test('the black behind the photo thins out with the drag, both ways', () => {
  expect([0, 300, -300, 400].map((y) => Number(backdropOpacity(y).toFixed(2)))).toEqual([
    1, 0.15, 0.15, 0,
  ]);
});

test('a photo comes from just where its small picture stands, cropped or not', () => {
  const photo = { w: 1600, h: 800 };
  // On the page it is 400 wide and 200 high, in the middle at 200, 400.
  const tile = { x: 50, y: 100, width: 100, height: 50 };
  expect(placeOver(tile, photo, page)).toEqual({ x: -100, y: -275, scale: 0.25 });
  const square = { ...tile, height: 100 };
  expect(placeOver(square, photo, page)).toMatchObject({ scale: 0.5 });
});
