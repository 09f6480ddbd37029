/*
 * Checks how prices are labelled, fetched, cached and replaced by defaults, against a local
 * server. The cache lives in the module and outlasts a screen, so the tests call `clearPricing`
 * wherever they need a new request.
 */
import { router, Stack } from 'expo-router';
import { act, renderRouter, screen } from 'expo-router/testing-library';
import { Text } from 'react-native';
import { BRAND } from '@/lib/brand';
import { dollars } from '@/lib/records/money';
import { serverForAll } from '../local-server';

const server = serverForAll();
let pricing: typeof import('@/lib/pricing');

beforeAll(async () => {
  // The address is set before the pricing module is loaded, and the token before any test asks for
  // prices.
  BRAND.api = server.api;
  pricing = require('@/lib/pricing');
  await require('@/lib/api').setToken(server.signIn('bob'));
});

// Sizes from 1 GB up keep at most one decimal, and smaller ones turn into MB: 0.5 × 1024 is 512.
test.each([
  [10, '10 GB'],
  [2048, '2048 GB'],
  [2.56, '2.6 GB'],
  [1, '1 GB'],
  [0.5, '512 MB'],
])('%d GB read as %s', (gb, label) => {
  expect(pricing.gbLabel(gb)).toBe(label);
});

test('free storage is offered only above 1 GB', () => {
  expect(pricing.courseStorageOffer(1)).toBeNull();
  expect(pricing.courseStorageOffer(10)).toContain('10 GB free');
});

test('a screen shows default prices until the server’s arrive, which are then cached', async () => {
  server.world.pricing.viewer_usd = dollars(0.25);
  function Prices({ name }: { name: string }) {
    const { viewer_usd, overdraft_usd, loaded } = pricing.usePricing();
    return <Text>{[name, viewer_usd, overdraft_usd, loaded].join(' ')}</Text>;
  }
  renderRouter({
    _layout: () => <Stack />,
    index: () => <Prices name="wallet" />,
    lesson: () => <Prices name="lesson" />,
  });
  // `renderRouter` turns on fake timers, but the answer of the local server takes real time to
  // arrive.
  jest.useRealTimers();
  expect(screen.getByText('wallet 0.1 1 false')).toBeTruthy();
  await screen.findByText('wallet 0.25 1 true');

  // The price changes on the server only. The second screen still shows 0.25, and the count of one
  // request shows that it came from the cache.
  server.world.pricing.viewer_usd = dollars(0.5);
  act(() => router.push('/lesson' as never));
  await screen.findByText('lesson 0.25 1 true');
  expect(server.seen('GET /pricing')).toHaveLength(1);
  pricing.clearPricing();
  act(() => router.back());
  await screen.findByText('wallet 0.5 1 true');

  server.refuse('GET /pricing', 500, 'server_error');
  pricing.clearPricing();
  // A failed request rejects here instead of passing the defaults off as the server's prices.
  await expect(pricing.getPricing()).rejects.toMatchObject({ status: 500 });
});

test('an unreadable price falls back to the default', async () => {
  Object.assign(server.world.pricing, { viewer_usd: 'free', overdraft_usd: null });
  pricing.clearPricing();
  await expect(pricing.getPricing()).resolves.toMatchObject(pricing.DEFAULT_PRICING);
});
