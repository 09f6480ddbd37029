import { cents, dollars } from '@/lib/currency';
import { payoutsOf, requestPayout } from '../../server/api/earnings';
import { bookInWallet } from '../../server/api/wallet';
import { serverForAll } from '../local-server';
import { endLongWaits } from './short-pauses';

const server = serverForAll();

type Campaigns = typeof import('@/ui/ads/campaigns');
let ads: Campaigns;

async function signIn(name: string) {
  const api = require('@/lib/api') as typeof import('@/lib/api');
  await api.setToken(server.signIn(name));
  server.join('lobby', name, { role: 'owner' });
  bookInWallet(server.world, server.user(name).id, { kind: 'Top-up', amount: dollars(100) });
}

beforeEach(async () => {
  jest.resetModules();
  server.world.features.ads = true;
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  await signIn(expect.getState().currentTestName!.replace(/\W/g, '').toLowerCase());
  ads = require('@/ui/ads/campaigns') as Campaigns;
});
afterEach(() => jest.restoreAllMocks());

const ad = (title: string) => ({ title, body: '', budget_usd: dollars(10), chat: 'lobby' });
/** An answer is being looked for. */
const isTold = () => {
  const { useToast } = require('@/lib/toast') as typeof import('@/lib/toast');
  return useToast.getState().notice !== null;
};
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
  // Whoever has corrected it must not believe that this is what arrived.
  await expect(ads.submitAd(ad('Coffee'))).rejects.toMatchObject({ code: 'done_before' });
  expect(await titles()).toEqual(['Kofee']);
});

test('what is sent from another screen meanwhile waits for the first, and is not sent after it', async () => {
  const held = server.hold('POST /ads');
  const first = ads.submitAd(ad('Kofee'));
  const same = ads.submitAd(ad('Kofee'));
  const other = ads.submitAd(ad('Coffee'));
  await held.arrived;
  held.release();
  await Promise.all([first, same]);
  await expect(other).rejects.toMatchObject({ code: 'done_before' });
  expect(await titles()).toEqual(['Kofee']);
});

test('whoever leaves while it is looked up, and sends again, is told once more what takes so long', async () => {
  const { leaveNotices } = require('@/lib/toast') as typeof import('@/lib/toast');
  server.loseAnswer('POST /ads');
  const first = ads.submitAd(ad('Coffee'));
  while (!isTold()) await titles();
  leaveNotices();
  expect(isTold()).toBe(false);
  const second = ads.submitAd(ad('Coffee'));
  expect(isTold()).toBe(true);
  await Promise.all([first, second]);
  expect(await titles()).toEqual(['Coffee']);
});

test('what was done on another device meanwhile never passes for what got lost', async () => {
  const { send } = require('@/lib/ask') as typeof import('@/lib/ask');
  server.loseRequest('POST /ads');
  const lost = ads.submitAd(ad('Coffee'));
  while (!isTold()) await titles();
  await send('POST /ads', { body: { ...ad('Milk'), budget_usd: dollars(20) } });
  await expect(lost).rejects.toMatchObject({ code: 'unclear' });
  await ads.submitAd(ad('Coffee'));
  expect(await titles()).toEqual(['Coffee', 'Milk']);
});

test('what one account is in doubt about is nothing to the next', async () => {
  const { getToken, setToken } = require('@/lib/api') as typeof import('@/lib/api');
  await ads.submitAd(ad('Tea'));
  const second = getToken();
  await signIn('first');
  endLongWaits();
  const held = server.hold('POST /ads');
  const lost = ads.submitAd(ad('Coffee'));
  await held.arrived;
  await setToken(second);
  await expect(lost).rejects.toMatchObject({ code: 'unclear' });
  held.release();
  await ads.submitAd(ad('Milk'));
  expect(await titles()).toEqual(['Milk', 'Tea']);
});

test('a refusal stays a refusal, also where another call was in doubt', async () => {
  server.loseRequest('POST /ads');
  await expect(ads.submitAd(ad('Coffee'))).rejects.toMatchObject({ code: 'not_done' });
  const tooMuch = { ...ad('Coffee'), budget_usd: dollars(5_000) };
  await expect(ads.submitAd(tooMuch)).rejects.toMatchObject({ status: 402 });
});

test('whoever has transferred money is told that somebody else has turned the request down', async () => {
  const { decideWithdrawal } =
    require('@/ui/console/money/decisions') as typeof import('@/ui/console/money/decisions');
  const { world } = server;
  const [staff] = [...world.accounts.values()].slice(-1);
  staff!.platformAdmin = true;
  const request = { amount: cents(5000), method: 'bank', details: 'IBAN' };
  const { id } = requestPayout(world, server.user('owner').id, request);
  payoutsOf(world)[0]!.status = 'rejected';
  server.loseRequest('POST /admin/payouts/:id');
  await expect(decideWithdrawal(id, true, '')).rejects.toMatchObject({ code: 'payout_decided' });
});

test('a look that is refused says nothing about the call', async () => {
  server.loseAnswer('POST /ads');
  const lost = ads.submitAd(ad('Coffee'));
  while (!isTold()) await titles();
  server.refuse('GET /ads', 403, 'forbidden');
  await expect(lost).rejects.toMatchObject({ code: 'unclear' });
  await ads.submitAd(ad('Milk')); // the user has looked for themselves
  expect(await titles()).toEqual(['Milk', 'Coffee']);
});
