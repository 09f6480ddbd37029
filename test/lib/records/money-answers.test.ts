/*
 * Covers the calls about money, administration and chat rules with the shortest answers that they
 * may give, each of which readAnswer has to return unchanged. The last test takes the opposite
 * side and sends amounts that aren't numbers. There the outcome depends on where the bad amount
 * sits: a line of a list can be left out, a balance can't.
 */
import { readAnswer } from '@/lib/records/answers';
import { cents, dollars } from '@/lib/records/money';
import { allowsTheLeast } from './least';

/**
 * Each price is null but present, so a price that isn't set must arrive as null and neither vanish
 * nor turn into 0.
 */
const prices = {
  storage_free_gb: null,
  chat_video_max_gb: null,
  storage_gb_month_usd: null,
  viewers_free: null,
  viewer_usd: null,
  overdraft_usd: null,
  platform_fee_percent: null,
  payout_hold_new_days: null,
  payout_hold_trusted_days: null,
  payout_min_usd: null,
  trusted_min_days: null,
  trusted_min_payers: null,
  dispute_fee_usd: null,
  ads_cpm_usd: null,
  ads_owner_share_percent: null,
  file_ttl_days: null,
};
/**
 * Used for the earnings and for the admin list, so both calls have to accept the same three
 * fields.
 */
const payout = { id: 'po_1', amount: cents(2500), status: 'pending' };

// Negative amounts are valid, as in the available balance of -500 cents and the adjustment of -1,
// so a check for amounts of zero or more would break this. A provider's enabled: 0 also has to
// stay a number, because toEqual tells 0 from false.
allowsTheLeast({
  'GET /wallet': {
    wallet: { balance: dollars(0) },
    ledger: [{ kind: 'free', amount: dollars(5) }],
  },
  'GET /earnings': {
    balance: { available: cents(-500), pending: cents(0) },
    min_payout: cents(2000),
    trust: { trusted: false, blocked: false, kyc: '', checks: {} },
    kyc: { status: 'rejected' },
    methods: [{ key: 'bank', name: 'Bank', fee_fixed: cents(0), fee_percent: 0 }],
    payouts: [payout],
    ledger: [{ kind: 'adjust', amount: cents(-1) }],
  },
  'GET /admin/payouts': { payouts: [payout] },
  'GET /admin/kyc': { kyc: [{ user_id: 'u_eve', status: 'pending' }] },
  'GET /admin/payments': {
    payments: [{ id: 'pm_1', amount: cents(900), disputed: false, hold: true }],
  },
  'GET /admin/storage': {
    groups: [{ chat_id: 'c_1', title: 'Lobby', retention_days: null }],
    has_more: false,
  },
  'PUT /admin/storage/:id/retention': { retention_days: null },
  'GET /admin/stats': { users: 0 },
  'GET /admin/features': { features: {} },
  'GET /admin/capture-programs': { rules: [] },
  'GET /admin/pricing': { pricing: prices },
  'GET /admin/reports': {
    reports: [
      { id: 'r_1', reason: 'spam', has_media: true, can_remove: false, can_suspend: false },
    ],
  },
  'GET /admin/search': {
    hits: [
      {
        chat: { id: 'c_1' },
        message: { seq: 7, sender: null },
      },
    ],
    scanned: 20,
    next: null,
  },
  'GET /admin/access-log': { log: [{ id: 'l_1', action: 'open' }] },
  'GET /admin/chats/:id/messages': {
    chat: {},
    messages: [{ seq: 7, kind: 'image' }],
  },
  'GET /admin/verify': {
    providers: [{ id: 'website', name: 'Website', enabled: 0 }],
    reviews: [
      {
        id: 'rv_1',
        provider_id: 'website',
        provider_name: 'Website',
        username: 'eve',
        target: 'eve.example',
        code: 'KV-1',
      },
    ],
  },
  'GET /chats/:id/rules': {
    providers: [{ id: 'website', name: 'Website', enabled: 0 }],
    official: false,
    match: 'all',
    rules: [{ provider_id: 'website' }],
  },
});

test('an amount that isn’t a number drops its line, or rejects the answer', () => {
  const line = { kind: 'free', amount: 5 };
  // The text '5' isn't converted to a number: its line goes, and only the line with the number 5
  // remains.
  const answer = { wallet: { balance: 5 }, ledger: [{ ...line, amount: '5' }, line] };
  expect(readAnswer('GET /wallet', answer).ledger).toEqual([line]);
  expect(() => readAnswer('GET /wallet', { ...answer, wallet: { balance: null } })).toThrow();
});
