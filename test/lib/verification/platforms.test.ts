/*
 * Checks how large counts are shortened and which link opens a conversation on each platform.
 */
import { compactNumber } from '@/ui/verification/compact-number';
import { inboxUrl } from '@/ui/verification/inbox-url';

// The unit is chosen before rounding: 999,999 is still below a million, so it becomes 1000K, not
// 1M.
test.each([
  [999, '999'],
  [1000, '1K'],
  [1449, '1.4K'],
  [1450, '1.5K'],
  [12_400, '12.4K'],
  [999_999, '1000K'],
  [1_000_000, '1M'],
  [2_350_000, '2.4M'],
])('%d is written %s', (n, text) => {
  expect(compactNumber(n)).toBe(text);
});

// The name is encoded as one path segment, so its slashes can't change the path.
test.each([
  ['instagram', 'kelvor app', 'https://ig.me/m/kelvor%20app'],
  ['facebook_page', 'kelvor', 'https://m.me/kelvor'],
  ['facebook_group', 'a/../b', 'https://m.me/a%2F..%2Fb'],
  ['facebook_group', '', null],
  ['instagram', '', null],
  ['youtube', 'kelvor', null],
])('a conversation with the account on %s named "%s" begins at %s', (platform, inbox, url) => {
  expect(inboxUrl(platform, inbox)).toBe(url);
});
