import { dollars } from '@/lib/currency';
import { bookInWallet } from '../../server/api/wallet';
import { serverForAll } from '../local-server';
import { endLongWaits } from './short-pauses';

const server = serverForAll();

type Campaigns = typeof import('@/ui/ads/campaigns');
let ads: Campaigns;

beforeEach(async () => {
  jest.resetModules();
  server.world.features.ads = true;
  const name = expect.getState().currentTestName!.replace(/\W/g, '').toLowerCase();
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  const api = require('@/lib/api') as typeof import('@/lib/api');
  await api.setToken(server.signIn(name));
  server.join('lobby', name, { role: 'owner' });
  ads = require('@/ui/ads/campaigns') as Campaigns;
  bookInWallet(server.world, server.user(name).id, { kind: 'Top-up', amount: dollars(100) });
});
afterEach(() => jest.restoreAllMocks());

const ad = (title: string) => ({ title, body: '', budget_usd: dollars(10), chat: 'lobby' });
const titles = async () => (await ads.fetchCampaigns()).map(({ title }) => title);

test('what was done though its answer was lost counts as done, and a corrected one is not sent after it', async () => {
  server.loseAnswer('POST /ads');
  await ads.submitAd(ad('Kofee'));
  expect(await titles()).toEqual(['Kofee']);
});

test('what never arrived is said to be not done, and can be sent again', async () => {
  server.loseRequest('POST /ads');
  await expect(ads.submitAd(ad('Coffee'))).rejects.toMatchObject({ code: 'not_done' });
  await ads.submitAd(ad('Coffee'));
  expect(await titles()).toEqual(['Coffee']);
});

test('what arrives after it was looked for is found before anything else is sent', async () => {
  await titles();
  endLongWaits();
  const held = server.hold('POST /ads');
  await expect(ads.submitAd(ad('Kofee'))).rejects.toMatchObject({ code: 'not_done' });
  jest.restoreAllMocks();
  held.release();
  while ((await titles()).length === 0);
  await ads.submitAd(ad('Coffee'));
  expect(await titles()).toEqual(['Kofee']);
});

test('a refusal stays a refusal, also where another call was in doubt', async () => {
  server.loseRequest('POST /ads');
  await expect(ads.submitAd(ad('Coffee'))).rejects.toMatchObject({ code: 'not_done' });
  const tooMuch = { ...ad('Coffee'), budget_usd: dollars(5_000) };
  await expect(ads.submitAd(tooMuch)).rejects.toMatchObject({ status: 402 });
});
