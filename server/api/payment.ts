import type { PlanKind } from '../../src/lib/records';
import { refuse, route } from '../router';
import { type Account, type Chat, inWorld, type World } from '../world';
import { enter } from './member';
import { subscribe } from './paid';

interface Payment {
  chat: Chat;
  email: string;
  plan: PlanKind;
  /** When the payer becomes a subscriber. */
  settlesAt: number;
  isSettled: boolean;
}

/** By session, which is in the link from the payment page to the app. */
const paymentsOf = inWorld(() => new Map<string, Payment>());

/** Buys a membership outside the app. Returns the payment's session. */
export function pay(
  world: World,
  chat: Chat,
  email: string,
  { plan = 'month' as PlanKind, takesMs = 0 } = {},
): string {
  const session = world.newId('pay_');
  const settlesAt = world.now() + takesMs;
  paymentsOf(world).set(session, { chat, email, plan, settlesAt, isSettled: false });
  return session;
}

const isPayer = ({ email, moreEmails }: Account, payment: Payment) =>
  [email, ...moreEmails].includes(payment.email);

/** Whether the account has paid for the community, but the payment isn't settled yet. */
export const awaitsPayment = (world: World, chat: Chat, id: string): boolean =>
  [...paymentsOf(world).values()].some(
    (payment) =>
      payment.chat === chat && !payment.isSettled && isPayer(world.accounts.get(id)!, payment),
  );

/** Settles due payments from the account's addresses. Returns the communities that they open. */
export function settlePayments(world: World, id: string): Chat[] {
  const account = world.accounts.get(id)!;
  const due = [...paymentsOf(world).values()].filter(
    (payment) =>
      !payment.isSettled && payment.settlesAt <= world.now() && isPayer(account, payment),
  );
  for (const payment of due) {
    payment.isSettled = true;
    subscribe(world, payment.chat, id, payment.plan);
  }
  return due.map(({ chat }) => chat);
}

/** Like `settlePayments`, after an address was added: the account joins the communities at once. */
export function enterPaid(world: World, id: string): number {
  const opened = settlePayments(world, id).filter(
    ({ members, banned }) => !members.has(id) && !banned.has(id),
  );
  for (const chat of opened) enter(world, chat, id);
  return opened.length;
}

/** The communities that the account is in through payments with this address. */
export const openedBy = (world: World, email: string, id: string): Chat[] => [
  ...new Set(
    [...paymentsOf(world).values()]
      .filter(
        ({ chat, isSettled, ...paid }) => isSettled && paid.email === email && chat.members.has(id),
      )
      .map(({ chat }) => chat),
  ),
];

export const paymentRoutes = [
  route('GET', '/pay/session/:session', { open: true }, ({ world, at }) => {
    const payment = paymentsOf(world).get(at.session) ?? refuse(404, 'not_found');
    return { email: payment.email };
  }),
];
