/*
 * Checks how the tab bar's width is shared among its tabs and where the highlight behind the front
 * tab lies. Each case changes a few fields of one common bar.
 */
import { tabSizes } from '@/ui/tabs/tabs';

// Leaves 356 for the tabs.
const bar = { windowWidth: 390, scale: 1, pillWidth: 366, border: 1, focused: 0 };

// 366 less both borders and 8 more leaves 356, so equal tabs get 89 each: the last starts at 3 ×
// 89 = 267, and the highlight is 4 narrower, 85. At 262, 252 is left for weights of 1.2 + 3 = 4.2,
// or 60 per unit: the first tab gets 72, the second starts there and its highlight is 56.
test.each([
  ['four equal tabs', {}, 1, { offset: 0, width: 85 }],
  ['the last tab in front', { focused: 3 }, 1, { offset: 267, width: 85 }],
  ['large text on a narrow phone', { scale: 1.4, pillWidth: 262 }, 1.2, { offset: 0, width: 68 }],
  [
    'large text and the second tab in front',
    { scale: 1.4, pillWidth: 262, focused: 1 },
    1.2,
    { offset: 72, width: 56 },
  ],
  ['large text on a wider phone', { scale: 1.4, windowWidth: 393 }, 1, { offset: 0, width: 85 }],
  ['an unmeasured bar', { pillWidth: 0 }, 1, null],
  ['no tab in front', { focused: -1 }, 1, null],
])('the sizes of the tab bar with %s', (_case, change, firstWeight, highlight) => {
  const sizes = tabSizes({ ...bar, ...change });
  // A null highlight passes through unrounded, for the cases that expect none.
  const rounded = sizes.highlight && {
    offset: Math.round(sizes.highlight.offset),
    width: Math.round(sizes.highlight.width),
  };
  expect([sizes.firstWeight, rounded]).toEqual([firstWeight, highlight]);
});
