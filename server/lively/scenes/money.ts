/*
 * Sets up a community for subscribers with prices and backdated subscriptions, then records
 * withdrawals, a refund and wallet bookings. It also sells subscriptions in c_studio, which must
 * already exist in the world. Times are counted back from a single reading of the clock, so the
 * intervals between them stay exact.
 */
import { cents, dollars } from '../../../src/lib/records/money';
import { bookEarnings, decidePayout, requestPayout, setKyc } from '../../api/earnings';
import { sell, subscribe } from '../../api/paid';
import { bookInWallet } from '../../api/wallet';
import { addChat, type World } from '../../world';
import { PEOPLE } from '../cast';
import { avatar, DAY, HOUR, leaveUnread, people, talk } from '../scenery';

/** A community that earns, its owner's withdrawals, and wallets in use. */
export function money(world: World, longAgo: number) {
  const now = world.now();
  const circle = addChat(world, {
    id: 'c_circle',
    title: 'حلقة المستثمرين',
    about: 'قراءة أسبوعية للأسواق، للمشتركين.',
    avatar: avatar(world, 52),
    accessMode: 'subscribers',
    createdBy: 'u_layla',
    createdAt: longAgo,
  });
  // The owner and the admin are left out because they get their roles separately and do not pay.
  const subscribers = PEOPLE.map(([id]) => id).filter((id) => id !== 'u_layla' && id !== 'u_omar');
  people(circle, { u_layla: { role: 'owner' }, u_omar: { role: 'admin' } }, subscribers, longAgo);
  talk(world, circle, 'ar', 60, { quietFor: 5 * HOUR });
  leaveUnread(circle, {});

  sell(world, circle, { month: cents(990), year: cents(9900), once: cents(24_900) });
  subscribers.forEach((id, i) => {
    // The order of the tests matters: index 10 fits both, and `once` wins over `year`. Index 0
    // falls through to `month`.
    const plan = i % 7 === 3 ? 'once' : i % 3 === 1 ? 'year' : 'month';
    // Monthly plans start `i + 1` days ago, so index 2 gives 3 days; the others go further back,
    // so index 4 gives a yearly plan 56 days old, which is also one that does not renew.
    const age = plan === 'month' ? i + 1 : i * 9 + 20;
    subscribe(world, circle, id, plan, { since: now - age * DAY, renews: i % 5 !== 4 });
  });
  const studio = world.chats.get('c_studio')!;
  sell(world, studio, { month: cents(1500) });
  for (const id of ['u_sam', 'u_omar', 'u_ada', 'u_mei'])
    subscribe(world, studio, id, 'month', { since: now - 8 * DAY });

  setKyc(world, 'u_layla', {
    full_name: 'Layla Haddad',
    country: 'Jordan',
    payout_method: 'Bank',
    status: 'approved',
  });
  const details = 'Name: Layla Haddad\nBank: Amman Savings\nIBAN: JO94CBJO0010000000000131000302';
  const first = requestPayout(
    world,
    'u_layla',
    { amount: cents(12_000), method: 'bank', details },
    now - 40 * DAY,
  );
  decidePayout(world, first.id, { paid: true });
  const second = requestPayout(
    world,
    'u_layla',
    {
      amount: cents(5000),
      method: 'usdt',
      details: 'USDT TRC20: TJYeasTPa6gpBZVYXbM1wUJuYkAzrXwgkS',
    },
    now - 12 * DAY,
  );
  // Decided two days after it was requested; the note tells the owner why it was refused.
  decidePayout(world, second.id, { paid: false, note: 'العنوان تابع لشبكة أخرى.' }, now - 10 * DAY);
  // Earnings are signed: a refund is booked as a negative amount.
  bookEarnings(world, 'u_layla', { kind: 'refund', amount: cents(-660), at: now - 3 * DAY });
  setKyc(world, 'u_grace', {
    full_name: 'Grace Okonkwo',
    country: 'Ireland',
    payout_method: 'USDT, TRC20',
    status: 'pending',
  });

  for (const account of ['u_layla', 'u_sam', 'u_omar']) {
    // Takes dollars, unlike the prices above in cents, and a negative amount is a charge.
    const book = (days: number, kind: string, amount: number, note?: string) =>
      bookInWallet(world, account, { kind, amount: dollars(amount), note, at: now - days * DAY });
    book(90, 'free', 5);
    book(31, 'storage', -1.2, 'دورة التحليل الفني');
    // Fourteen small charges, one a day from 2 to 15 days ago: five checks and nine replies, 0.056
    // in total. With the other bookings each wallet comes to 3.609.
    for (let i = 0; i < 14; i += 1) book(2 + i, i % 3 === 0 ? 'check' : 'reply', -0.004);
    book(6, 'viewer', -0.1);
    book(1, 'ingest', -0.035, 'risk-basics.pdf');
  }
}
