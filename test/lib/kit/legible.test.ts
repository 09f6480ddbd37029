/*
 * Checks that colours are adjusted until they can be read on a given background, and left alone if
 * they already can.
 */
import { contrast, legible } from '@/ui/kit/look/legible';

/** Bubbles and screens, light and dark. */
const GROUNDS = ['#FFFFFF', '#EFFDDE', '#F4F5F7', '#1E2A36', '#2B5278', '#18222D'];

test.each(['#1E9E5A', '#D64541', '#3A8EDB', '#7D8E9E'])(
  '%s becomes legible on every background',
  (colour) => {
    for (const ground of GROUNDS) {
      // 4.5 to 1 is the WCAG AA minimum for normal text.
      expect(contrast(legible(colour, ground), ground)).toBeGreaterThanOrEqual(4.5);
    }
  },
);

test('a colour with enough contrast isn’t changed', () => {
  expect(legible('#111619', '#ffffff')).toBe('#111619');
  expect(contrast('#000000', '#ffffff')).toBeCloseTo(21);
});
