/*
 * Fills a world with money cases: one account with approved details, a credit and a payout
 * request, then three payments, two held and one disputed. All times count back from a single
 * clock reading, so the gaps between events are the same on every run.
 */
import { cents } from '../../../src/lib/records/money';
import { bookEarnings, earn, requestPayout, setKyc } from '../../api/earnings';
import type { World } from '../../world';
import { DAY, HOUR } from '../scenery';

/** Work for the staff about money: a withdrawal, a verification and suspicious payments. */
export function withdrawals(world: World) {
  const now = world.now();
  setKyc(world, 'u_omar', {
    full_name: 'عمر خليل الحسيني',
    country: 'Jordan',
    payout_method: 'USDT BEP20, 0x52908400098527886E0F7030069857D2E4169EE7',
    status: 'approved',
  });
  // Dated 20 days back, before the request of 7 hours ago, and larger than it: 31,000 against
  // 18,050.
  bookEarnings(world, 'u_omar', { kind: 'adjust', amount: cents(31_000), at: now - 20 * DAY });
  const details = 'USDT BEP20: 0x52908400098527886E0F7030069857D2E4169EE7';
  requestPayout(
    world,
    'u_omar',
    { amount: cents(18_050), method: 'usdt', details },
    now - 7 * HOUR,
  );

  // Spread first below, so later fields win: the disputed payment replaces `year` and 9900 with
  // `month` and 990.
  const payment = {
    owner: 'u_layla',
    chat: 'c_circle',
    plan: 'year',
    amount: cents(9900),
  } as const;
  earn(world, {
    ...payment,
    payer: 'u_new_card',
    at: now - 5 * HOUR,
    isHeld: true,
    flags: ['no_3ds', 'first_yearly', 'same_device'],
  });
  earn(world, {
    ...payment,
    payer: 'u_second_thoughts',
    plan: 'month',
    amount: cents(990),
    at: now - 2 * DAY,
    isDisputed: true,
    flags: ['dispute', 'never_opened'],
  });
  earn(world, {
    owner: 'u_grace',
    chat: 'c_gone',
    payer: 'u_old_card',
    plan: 'once',
    amount: cents(4900),
    at: now - 9 * DAY,
    isHeld: true,
    flags: ['card_reuse'],
  });
}
