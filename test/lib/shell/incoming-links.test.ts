import { routeOfLink } from '@/lib/shell/incoming-links';

test.each([
  ['https://kelvor.example/@Acme_1', '/brand/Acme_1'],
  ['HTTPS://kelvor.example/%40acme/?from=mail', '/brand/acme'],
  ['kelvor://@acme', '/brand/acme'],
  ['/@acme', '/brand/acme'],
  ['https://kelvor.example/c/ab', '/link/c/ab'],
  ['kelvor://c/abc', '/link/c/abc'],
  ['/u/@ann-lee/', '/link/u/@ann-lee'],
  // Too short, in capitals, or with a longer path: not such a link.
  ['/u/x', '/u/x'],
  ['https://kelvor.example/C/abc', '/C/abc'],
  ['/@acme/more', '/@acme/more'],
  // Others keep their path; only joining needs the query.
  ['https://kelvor.example/i/token?utm=1#top', '/i/token'],
  ['https://kelvor.example/join/lobby?s=pay_1#top', '/join/lobby?s=pay_1'],
  ['/join/lobby?s=pay_1', '/join/lobby?s=pay_1'],
  ['kelvor://chat/lobby?seq=15', 'kelvor://chat/lobby?seq=15'],
  ['/profile', '/(tabs)/profile'],
  ['/@acme?from=mail', '/brand/acme'],
  // The first value of a repeated parameter counts.
  ['/qr?url=a%26b&url=c&%75rl=d', '/qr?url=a%26b'],
  ['kelvor://chat/lobby?seq=15&seq=16&name=a?b', 'kelvor://chat/lobby?seq=15&name=a?b'],
  ['https://kelvor.example/join/lobby?s=pay_1&s=pay_2', '/join/lobby?s=pay_1'],
  ['https://', '/'],
])('%s opens %s', (link, route) => {
  expect(routeOfLink(link)).toBe(route);
});
