/*
 * Keeps the prices and subscribers of each chat and serves them to the chat's owner and team. The
 * state is one map per world, by chat id. Expired subscriptions stay in it, so readers go through
 * `running`, which compares their end with the world's clock. A purchase stores a subscription and
 * books an earning for the owner; removing a paying member takes the unused part back out of the
 * owner's balance and puts it in the member's wallet.
 */
import type { KickCostRecord, PlanKind } from '../../src/lib/records';
import { type Cents, cents, dollars, toCents, toDollars } from '../../src/lib/records/money';
import { demand, demandOwner, entered } from '../access';
import { flag, list, maybe, number, orNull, record, text } from '../checks';
import { chatChanged } from '../posting';
import { refuse, route } from '../router';
import { type Chat, inWorld, type World } from '../world';
import { bookEarnings, earn, earningsBalance, lastMonth } from './earnings';
import { bookInWallet } from './wallet';

const DAY = 86_400_000;
/**
 * Null means that the plan has no end.
 */
const TERM_DAYS = { month: 30, year: 365, once: null };
/** A one-time payment is refunded by the day, like a yearly one. */
const REFUND_DAYS = { month: 30, year: 365, once: 365 };
const PLANS = ['month', 'year', 'once'] as const;

/**
 * `amount` is the price at the time of purchase, so later price changes don't alter a refund.
 * Clearing `renews` leaves `endsAt` as it is: the subscription runs to the end of its term.
 */
interface Subscription {
  account: string;
  plan: PlanKind;
  amount: Cents;
  since: number;
  endsAt: number | null;
  renews: boolean;
}

/**
 * Ending the sale clears `enabled` but keeps the prices and the subscriptions, which run on.
 */
interface Membership {
  enabled: boolean;
  prices: Partial<Record<PlanKind, Cents>>;
  subscriptions: Map<string, Subscription>;
}

const membershipsOf = inWorld(() => new Map<string, Membership>());

/**
 * Stores an empty membership on first use, so that changes to the result last. Code that must not
 * create one, such as `running`, reads the map itself.
 */
function membershipOf(world: World, chat: Chat): Membership {
  const found = membershipsOf(world).get(chat.id);
  const membership = found ?? { enabled: false, prices: {}, subscriptions: new Map() };
  membershipsOf(world).set(chat.id, membership);
  return membership;
}

/**
 * Falls back to the creator when no member has the owner role, so earnings and refunds have an
 * account to go to.
 */
const ownerOf = (chat: Chat): string =>
  [...chat.members.values()].find(({ role }) => role === 'owner')?.account ?? chat.createdBy;

/**
 * The end is exclusive: a subscription whose `endsAt` equals the current time has stopped running.
 */
const running = (world: World, chat: Chat): Subscription[] =>
  [...(membershipsOf(world).get(chat.id)?.subscriptions.values() ?? [])].filter(
    ({ endsAt }) => endsAt === null || endsAt > world.now(),
  );

export const subscriptionOf = (world: World, chat: Chat, account: string) =>
  running(world, chat).find((one) => one.account === account);

export const countSubscribers = (world: World, chat: Chat): number => running(world, chat).length;

/** Sets the plans' prices; null ends the sale. */
export function sell(world: World, chat: Chat, prices: Membership['prices'] | null) {
  const membership = membershipOf(world, chat);
  if (prices) membership.prices = prices;
  membership.enabled = prices !== null;
  // Copies the state to the chat, so both must change together.
  chat.paid = membership.enabled;
}

/** Adds a subscription that was bought outside the app. */
export function subscribe(
  world: World,
  chat: Chat,
  account: string,
  plan: PlanKind,
  { since = world.now(), renews = plan !== 'once' } = {},
) {
  const { prices, subscriptions } = membershipOf(world, chat);
  // Doesn't need the sale to be on. A plan without a price counts as 1000 cents.
  const amount = prices[plan] ?? cents(1000);
  const days = TERM_DAYS[plan];
  const endsAt = days === null ? null : since + days * DAY;
  // One entry per account: a new purchase replaces the earlier subscription.
  subscriptions.set(account, { account, plan, amount, since, endsAt, renews });
  // Dated to the start of the subscription, which a caller may set to a time in the past.
  earn(world, { owner: ownerOf(chat), chat: chat.id, payer: account, plan, amount, at: since });
}

/** A removed member gets the remaining days refunded from the owner's balance. */
function kickCost(world: World, chat: Chat, account: string): KickCostRecord {
  const subscription = subscriptionOf(world, chat, account);
  if (!subscription) return { paid: false, enough: true, debit: cents(0), refund: cents(0) };
  const { amount, since, plan } = subscription;
  // The unused share is exact to the millisecond. A monthly 1000 cents after 10 days leaves 1 -
  // 10/30, a refund of 667. A one-time plan still runs after 365 days, when the lower bound of 0
  // stops the refund from going negative.
  const left = Math.max(0, 1 - (world.now() - since) / (REFUND_DAYS[plan] * DAY));
  const refund = cents(Math.round(amount * left));
  const { available } = earningsBalance(world, ownerOf(chat));
  return { paid: true, enough: refund <= available, debit: refund, refund };
}

/** Ends and refunds a removed member's subscription. Refuses if the owner's balance is too low. */
export function refundRemoved(world: World, chat: Chat, account: string) {
  const { paid, enough, debit, refund } = kickCost(world, chat, account);
  if (!paid) return;
  // Comes before the deletion, so that a refusal leaves the subscription in place.
  if (!enough) refuse(402, 'balance_short');
  membershipOf(world, chat).subscriptions.delete(account);
  // A used-up term ends the subscription without booking empty entries.
  if (refund === 0) return;
  // The same sum is booked twice: as negative cents for the owner, then as positive dollars for
  // the member.
  bookEarnings(world, ownerOf(chat), { kind: 'refund', amount: cents(0 - debit) });
  const amount = toDollars(refund);
  bookInWallet(world, account, { kind: 'Membership refund', amount, note: chat.title });
}

/** The chat, if the account owns it and payments are on. */
function sold(world: World, id: string, me: string): Chat {
  const { chat, member } = entered(world, id, me);
  demandOwner(member);
  if (world.features.payments !== true) refuse(403, 'feature_disabled');
  return chat;
}

/**
 * A price may be absent or null; both leave the plan out of the sale.
 */
const price = maybe(orNull(number()));

export const paidRoutes = [
  route('GET', '/chats/:id/paid', {}, ({ world, me, at }) => {
    const chat = sold(world, at.id, me);
    // Undefined until something is first sold or subscribed to, which gives a null `plan` below.
    const membership = membershipsOf(world).get(chat.id);
    const { gross, net } = lastMonth(world, chat.id);
    return {
      configured: true,
      plan: membership
        ? {
            enabled: membership.enabled,
            plans: PLANS.flatMap((kind) => {
              const amount = membership.prices[kind];
              return amount === undefined ? [] : [{ kind, amount }];
            }),
          }
        : null,
      fee_percent: world.pricing.platform_fee_percent,
      share_url: `https://kelvor.example/c/${chat.handle ?? chat.id}`,
      stats: { subscribers: countSubscribers(world, chat), gross_30d: gross, net_30d: net },
      balance: earningsBalance(world, me),
    };
  }),

  route(
    'PUT',
    '/chats/:id/paid',
    { body: { plans: maybe(record({ month: price, year: price, once: price })), enabled: flag } },
    ({ world, me, at, body: { plans, enabled } }) => {
      const chat = sold(world, at.id, me);
      if (enabled) {
        // Request prices are in dollars and stored ones in cents, so 10 becomes 1000 and the
        // limits below are 1 to 10,000 dollars.
        const given = PLANS.flatMap((kind) => {
          const amount = plans?.[kind];
          return typeof amount === 'number' ? [[kind, toCents(dollars(amount))] as const] : [];
        });
        if (given.length === 0) refuse(400, 'no_plans');
        if (given.some(([, amount]) => amount < 100 || amount > 1_000_000))
          refuse(400, 'bad_price');
        // Replaces the whole price list: if the body has just `month`, an earlier yearly price is
        // gone.
        sell(world, chat, Object.fromEntries(given));
      } else sell(world, chat, null);
      chatChanged(world, chat);
    },
  ),

  route('GET', '/chats/:id/paid/subscribers', {}, ({ world, me, at }) => ({
    subscribers: running(world, sold(world, at.id, me)).map(
      ({ account, plan, renews, endsAt }) => ({
        user_id: account,
        name: world.accounts.get(account)?.name ?? '',
        plan,
        renews,
        ends_at: endsAt,
      }),
    ),
  })),

  route(
    'POST',
    '/chats/:id/paid/cancel-renewal',
    { body: { user_ids: list(text(1, 64), 1) } },
    ({ world, me, at, body }) => {
      const { chat, member } = entered(world, at.id, me);
      // Needs the right to ban, not ownership as the routes above do.
      demand(member, 'ban');
      if (world.features.payments !== true) refuse(403, 'feature_disabled');
      const ending = running(world, chat).filter(
        ({ account, renews }) => renews && body.user_ids.includes(account),
      );
      // `running` returns the stored objects, so this changes the map's entries. Subscriptions
      // that don't renew were filtered out, so a repeated call reports 0.
      for (const subscription of ending) subscription.renews = false;
      return { cancelled: ending.length };
    },
  ),

  route('GET', '/chats/:id/paid/kick-cost/:uid', {}, ({ world, me, at }) => {
    const { chat, member } = entered(world, at.id, me);
    demand(member, 'ban');
    // A preview that changes nothing; `refundRemoved` calculates the sum again when the member is
    // removed.
    return kickCost(world, chat, at.uid);
  }),
];
