/*
 * Tests what an owner earns from paid memberships, refunds and withdrawals. Before each test
 * payments are switched on and ann's club gets a monthly price of 9.50. `paidAgo` adds payments
 * dated back, because recent ones are still pending and older ones are available. Plans, requests
 * and wallets use whole units (9.5), while balances and the ledger use cents (855).
 */
import { cents } from '@/lib/records/money';
import { type LocalServer, startServer } from '../../../server';
import { setKyc } from '../../../server/api/earnings';
import { subscribe } from '../../../server/api/paid';
import { Device } from './device';

const DAY = 86_400_000;
let server: LocalServer;
let ann: Device;
/** Adds a member who paid 9.50 for a month `days` ago. The platform keeps a tenth. */
const paidAgo = (name: string, days: number) => {
  const { account } = server.join('club', name);
  const since = server.world.now() - days * DAY;
  // Goes past the HTTP call, as this is where the start of the subscription can be set in the
  // past.
  subscribe(server.world, server.chat('club'), account, 'month', { since });
};

beforeEach(async () => {
  server = await startServer();
  server.world.features.payments = true;
  server.join('club', 'ann', { role: 'owner' });
  ann = new Device(server, 'ann');
  const plans = { month: 9.5, year: null, once: null };
  await ann.call('PUT', '/chats/club/paid', { plans, enabled: true });
});
afterEach(() => server.close());

test('removing a member refunds the remaining days, and fails while the owner can’t pay them', async () => {
  paidAgo('bob', 3);
  // With 3 of 30 days used, 9.50 × 27 / 30 = 8.55 has to go back. Ann's share of bob's payment is
  // as large, but still pending, so it can't cover this.
  expect(await ann.get('/chats/club/paid/kick-cost/u_bob')).toMatchObject({
    paid: true,
    enough: false,
    debit: 855,
  });
  expect(await ann.post('/chats/club/members/u_bob/ban')).toMatchObject({ error: 'balance_short' });
  expect(server.chat('club').members.has('u_bob')).toBe(true);

  // These two older payments give ann 2 × 855 available; the refund leaves one of them.
  paidAgo('cid', 20);
  paidAgo('dan', 20);
  await ann.post('/chats/club/members/u_bob/ban');
  expect((await new Device(server, 'bob').get('/wallet')).wallet.balance).toBe(8.55);
  const { balance, ledger } = await ann.get('/earnings');
  expect(balance).toEqual({ available: 855, pending: 855, flagged: 0 });
  expect(ledger).toMatchObject([{ kind: 'refund', amount: -855 }]);
});

test('only one withdrawal can be pending, and a rejected one returns to the balance', async () => {
  for (const name of ['bob', 'cid', 'dan']) paidAgo(name, 20);
  // 20.50 is 2050 cents, which the three payments of 855 cover.
  const request = { amount: 20.5, method: 'usdt', details: 'USDT TRC20: T' };
  const ask = () => ann.post('/earnings/payout', request);
  expect(await ask()).toMatchObject({ error: 'kyc_required' });
  setKyc(server.world, 'u_ann', {
    full_name: 'Ann',
    country: '',
    payout_method: '',
    status: 'approved',
  });
  await ask();
  // Just 515 cents are left, yet the error names the pending request, not the balance.
  expect(await ask()).toMatchObject({ error: 'payout_pending' });
  expect((await ann.get('/earnings')).balance.available).toBe(3 * 855 - 2050);

  expect(await ann.get('/admin/payouts')).toMatchObject({ error: 'platform_admin_only' });
  server.user('ingrid', { platformAdmin: true });
  const staff = new Device(server, 'ingrid');
  const [payout] = (await staff.get('/admin/payouts')).payouts;
  expect(payout).toMatchObject({ amount: cents(2050), fee: cents(121), name: 'Ann' });
  // Rejecting pays nothing out, so the whole 2565 is available again, and ann can read the note.
  await staff.post(`/admin/payouts/${payout.id}`, { paid: false, note: 'Wrong network' });
  expect(await ann.get('/earnings')).toMatchObject({
    balance: { available: 3 * 855 },
    payouts: [{ status: 'rejected', note: 'Wrong network' }],
  });
});

test('payout methods are named in the reader’s language, unless staff have renamed them', async () => {
  // The name set by staff replaces the translations, so both languages show it.
  server.world.pricing.payout_methods[1]!.name = 'USDT (TRC20)';
  const names = async (lang: string) => {
    // Replaces the Arabic that Device asks for by default.
    const { methods } = await ann.call('GET', '/earnings', undefined, { 'x-lang': lang });
    return methods.slice(0, 2).map(({ name }: { name: string }) => name);
  };
  expect(await names('en')).toEqual(['Bank transfer', 'USDT (TRC20)']);
  expect(await names('ar')).toEqual(['تحويل بنكي', 'USDT (TRC20)']);
});
