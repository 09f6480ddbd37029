/*
 * Covers two sources of updates. `offeredDownload` turns a manifest and the installed build number
 * into an offer or null, while `checkDirectUpdate` asks the server about the store's version and
 * puts the answer into `useUpdate`.
 */
import { Platform } from 'react-native';
import { BRAND } from '@/lib/brand';
import { kvSet } from '@/lib/db';
import { useUpdate } from '@/lib/shell/app-update';
import { serverForAll } from '../../local-server';

jest.mock('@/platform/updates', () => ({ updateChannel: 'android-play', buildNumber: () => 7 }));

type Checks = typeof import('@/lib/shell/update-checks');
// Reads the server's address as it loads.
const checks = () => require('@/lib/shell/update-checks') as Checks;

const server = serverForAll();
// Must run before the first call of `checks`, since the module would otherwise load with another
// address.
beforeAll(() => {
  BRAND.api = server.api;
});

const offer = {
  version: '2.1',
  version_code: 8,
  url: 'https://kelvor.example/a.apk',
  size_mb: '31',
};
const offered = { version: '2.1', url: offer.url, size_mb: 31 };

// Build 8 is offered to build 7 but not to build 8. The size arrives as text and becomes a number,
// or 0 if it is missing. An installed build of 0 gets no offer, although 8 is greater.
test.each([
  ['a newer build', offer, 7, offered],
  ['a build of unknown size', { ...offer, size_mb: undefined }, 7, { ...offered, size_mb: 0 }],
  ['the same build', offer, 8, null],
  ['no address', { ...offer, url: undefined }, 7, null],
  ['an installed build of unknown number', offer, 0, null],
  ['something else', '<html>', 7, null],
])(
  'the download that is offered for a manifest with %s',
  (_case, manifest, installed, expected) => {
    expect(checks().offeredDownload(manifest, installed)).toEqual(expected);
  },
);

test('the store is asked at most every half hour, only on Android, and can withdraw its offer', async () => {
  // The offer is for builds below this number: the installed build 7 gets one with 8 and none with
  // 7.
  const answers = (below: number) => {
    server.world.storeUpdate = { version: '2.1', below };
  };
  const later = () => kvSet('store_update_checked_at', Date.now() - 1_800_000);

  answers(8);
  const system = jest.replaceProperty(Platform, 'OS', 'ios');
  await checks().checkDirectUpdate();
  expect(useUpdate.getState().version).toBeNull();
  system.restore();

  await checks().checkDirectUpdate();
  expect(useUpdate.getState()).toMatchObject({ version: '2.1', size_mb: 0 });
  // The offer is withdrawn, but the last check was just now, so the old one stays until `later`
  // moves that check back by 30 minutes.
  answers(7);
  await checks().checkDirectUpdate();
  expect(useUpdate.getState().version).toBe('2.1');
  later();
  await checks().checkDirectUpdate();
  expect(useUpdate.getState().version).toBeNull();
});
