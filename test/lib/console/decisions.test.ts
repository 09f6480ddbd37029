/*
 * Checks what an admin is told after deciding on a payout, verification, report or ad that a
 * colleague may have decided too, or whose call got lost on the way. Eva uses the real client code
 * against a local server, while Max posts his decisions directly from a second device. Each test
 * adds an item, lets the two decisions meet in a set order and compares the outcome, either 'done'
 * or an error code. Lost calls first show a notice, which the tests use as the signal that the
 * lookup has begun.
 */
import { cents, dollars } from '@/lib/currency';
import { addCampaign } from '../../../server/api/ad';
import { requestPayout, setKyc } from '../../../server/api/earnings';
import { report } from '../../../server/api/report';
import { serverForAll } from '../../local-server';
import { repeatAsBrowsersDo } from '../repeating-browser';
import { Device } from '../server/device';

const server = serverForAll();
const { world } = server;

beforeEach(async () => {
  // Each test gets fresh client modules, so no notice or session is left over. The server's
  // address and Eva's token must then be set again on the new copies.
  jest.resetModules();
  (require('@/lib/brand') as typeof import('@/lib/brand')).BRAND.api = server.api;
  for (const name of ['eva', 'max']) server.user(name, { platformAdmin: true });
  server.chat('lobby');
  await (require('@/lib/api') as typeof import('@/lib/api')).setToken(server.signIn('eva'));
});

afterEach(() => jest.restoreAllMocks());

/** Each adds an item to decide, and returns the path of its call. */
const payout = () => {
  const request = { amount: cents(5000), method: 'bank', details: 'IBAN' };
  return `/admin/payouts/${requestPayout(world, server.user('ann').id, request).id}`;
};
/**
 * The path depends only on the user, so adding a second verification puts the same one back to
 * pending instead of creating another.
 */
const verification = () => {
  const kyc = { full_name: 'Ann', country: '', payout_method: '', status: 'pending', note: '' };
  setKyc(world, server.user('ann').id, kyc);
  return '/admin/kyc/u_ann';
};
const reported = () => {
  const { seq } = server.write('lobby', 'bob', 'buy my coins');
  const target = { kind: 'message', id: String(seq), chat: 'lobby', seq } as const;
  const id = world.newId('rp_');
  report(world, { id, by: 'u_tom', reason: 'spam', comment: '', target });
  return `/admin/reports/${world.numberOf(id)}`;
};
const ad = () => {
  const campaign = { advertiser: 'u_bob', title: 'Tea', chat: 'lobby', budget: dollars(9) };
  return `/admin/ads/${addCampaign(world, campaign).id}`;
};

/**
 * Loaded only when called: an import at the top would keep the copies from before the reset,
 * without Eva's session.
 */
const money = () =>
  require('@/ui/console/money/decisions') as typeof import('@/ui/console/money/decisions');
const reports = () =>
  require('@/ui/console/reports/decisions') as typeof import('@/ui/console/reports/decisions');
const ads = () =>
  require('@/ui/console/ads/decisions') as typeof import('@/ui/console/ads/decisions');

interface Decision {
  add: () => string;
  decide: (id: string) => Promise<unknown>;
}
/**
 * `add` creates the item and returns its path; `decide` gets the last part of that path as the id.
 */
const DECISIONS = {
  'confirm payout': { add: payout, decide: (id) => money().decideWithdrawal(id, true, '') },
  'approve verification': { add: verification, decide: (id) => money().verifyOwner(id) },
  'reject verification': {
    add: verification,
    decide: (id) => money().rejectOwner(id, 'Blurred'),
  },
  'remove reported content': {
    add: reported,
    decide: (id) => reports().decideReport(id, 'remove'),
  },
  'approve ad': { add: ad, decide: (id) => ads().decideAd(id, 'approve') },
} satisfies Record<string, Decision>;

/**
 * Subscribes at once, so it has to be called before the decision is sent, or the notice could be
 * missed. The promise stays open if no such notice appears.
 */
const isChecking = () =>
  new Promise<void>((told) =>
    (require('@/lib/toast') as typeof import('@/lib/toast')).useToast.subscribe(
      ({ notice }) => notice?.text.startsWith('No answer yet') && told(),
    ),
  );

/**
 * Turns a rejection into its code, so that success and failure can be compared as plain strings
 * and no rejection is left unhandled.
 */
const press = ({ decide }: Decision, path: string): Promise<string> =>
  decide(path.split('/').at(-1)!).then(
    () => 'done',
    ({ code }: { code: string }) => code,
  );

const REJECTED = { approve: false, note: 'Blurred' };

// The third entry is the result when the colleague was first, the fourth when he decides during
// the lookup. In the lookup, a payout counts as 'decided' only if his decision matches in full:
// the note 'B2' is enough to make it 'not_pending'. For a report even his different action gives
// 'decided'.
test.each<[keyof typeof DECISIONS, colleague: object, after: string, meanwhile: string]>([
  ['confirm payout', { paid: true, note: '' }, 'not_pending', 'decided'],
  ['confirm payout', { paid: true, note: 'B2' }, 'not_pending', 'not_pending'],
  ['confirm payout', { paid: false, note: '' }, 'not_pending', 'not_pending'],
  ['approve verification', { approve: true }, 'done', 'done'],
  ['approve verification', REJECTED, 'done', 'not_pending'], // it can be approved later
  ['reject verification', REJECTED, 'done', 'decided'],
  ['remove reported content', { action: 'remove' }, 'not_pending', 'decided'],
  ['remove reported content', { action: 'dismiss' }, 'not_pending', 'decided'],
  ['approve ad', { action: 'approve' }, 'done', 'done'],
  ['approve ad', { action: 'reject' }, 'not_pending', 'not_pending'],
])(
  '%s after a colleague’s %j ends as "%s", or as "%s" if the colleague decides while a lost call is looked up',
  async (name, colleague, after, meanwhile) => {
    const decision = DECISIONS[name];
    const max = new Device(server, 'max');
    const decided = decision.add();
    await max.post(decided, colleague);
    expect(await press(decision, decided)).toBe(after);

    const path = decision.add();
    // The request never reaches the server, so whatever the lookup finds there was decided by Max
    // alone.
    server.loseRequest(`POST ${path}`);
    const checking = isChecking();
    const result = press(decision, path);
    // Waiting for the notice places his decision after the loss but before the lookup ends; posted
    // earlier, it would repeat the first half of the test.
    await checking;
    await max.post(path, colleague);
    expect(await result).toBe(meanwhile);
  },
);

// Here the server did carry out the call and only its answer is lost, so the payout must not be
// reported as still open, whichever way the client finds out.
test.each(['listed', 'no longer listed', 'sent twice by the browser'])(
  'confirming a payout whose answer was lost ends as "decided": %s',
  async (how) => {
    const path = payout();
    server.loseAnswer(`POST ${path}`);
    if (how === 'sent twice by the browser') repeatAsBrowsersDo();
    const checking = isChecking();
    const result = press(DECISIONS['confirm payout'], path);
    if (how === 'no longer listed') {
      await checking;
      // An empty list replaces the real one once the lookup has begun, so the payout can't be
      // found there and its absence must be enough.
      server.answerPage('GET /admin/payouts', { type: 'application/json', body: '{"payouts":[]}' });
    }
    expect(await result).toBe('decided');
  },
);
