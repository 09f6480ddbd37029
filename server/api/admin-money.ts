/*
 * Gives platform staff their view of owners' payouts, identity checks and payments, and the routes
 * to decide on them. The data belongs to earnings.ts; the routes here check the right, join in
 * names from the accounts and pass decisions on or set a field directly. Each route demands a
 * platform admin before it reads or changes anything.
 */
import { demandPlatformAdmin } from '../access';
import { flag, maybe, one, text } from '../checks';
import { refuse, route } from '../router';
import type { World } from '../world';
import { decidePayout, ownerOf, ownersOf, paymentsOf, payoutsOf, setKyc } from './earnings';

/**
 * An unknown account gives empty strings, so a list still loads when an account is missing.
 */
const person = (world: World, id: string) => {
  const { name = '', username = '', email = '' } = world.accounts.get(id) ?? {};
  return { name, username, email };
};

/** The staff's decisions about the money that owners earn. */
export const adminMoneyRoutes = [
  route('GET', '/admin/payouts', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      payouts: payoutsOf(world).map(({ owner, details, ...payout }) => {
        // Owners without identity details get an empty name and country.
        const { full_name = '', country = '' } = ownerOf(world, owner).kyc ?? {};
        return { ...payout, ...person(world, owner), full_name, country, details };
      }),
    };
  }),

  route(
    'POST',
    '/admin/payouts/:id',
    { body: { paid: flag, note: text(0, 300) } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      decidePayout(world, at.id, body);
    },
  ),

  route('GET', '/admin/kyc', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    return {
      kyc: [...ownersOf(world)].flatMap(([id, { kyc, trust }]) =>
        kyc ? [{ ...kyc, user_id: id, ...person(world, id), payout_trust: trust }] : [],
      ),
    };
  }),

  route(
    'POST',
    '/admin/kyc/:uid',
    { body: { approve: flag, note: maybe(text(0, 300)) } },
    ({ world, me, at, body: { approve, note = '' } }) => {
      demandPlatformAdmin(world, me);
      // The lookup goes straight to the map, so a user without submitted details is refused.
      const kyc = ownersOf(world).get(at.uid)?.kyc ?? refuse(404, 'user_not_found');
      // The submitted details stay and only status and note are replaced. An omitted note becomes
      // empty and so clears an earlier one.
      setKyc(world, at.uid, { ...kyc, status: approve ? 'approved' : 'rejected', note });
    },
  ),

  route(
    'POST',
    '/admin/owners/:uid/trust',
    { body: { trust: one('auto', 'trusted', 'blocked') } },
    ({ world, me, at, body }) => {
      demandPlatformAdmin(world, me);
      ownerOf(world, at.uid).trust = body.trust;
    },
  ),

  route('GET', '/admin/payments', {}, ({ world, me }) => {
    demandPlatformAdmin(world, me);
    // Only payments that are held, disputed or flagged are listed. The filter makes a new array,
    // so sorting it leaves the stored order alone.
    return {
      payments: paymentsOf(world)
        .filter(({ isHeld, isDisputed, flags = [] }) => isHeld || isDisputed || flags.length > 0)
        .sort((a, b) => b.at - a.at)
        .map(({ id, owner, chat, plan, amount, at, isHeld, isDisputed, flags = [] }) => ({
          id: world.numberOf(id),
          amount,
          kind: plan,
          disputed: isDisputed ? 1 : 0,
          created_at: at,
          chat_title: world.chats.get(chat)?.title,
          owner_name: person(world, owner).name,
          owner_id: owner,
          flags: flags.join(','),
          hold: isHeld === true,
        })),
    };
  }),

  route('POST', '/admin/payments/:id', { body: { hold: flag } }, ({ world, me, at, body }) => {
    demandPlatformAdmin(world, me);
    // The list sends ids through numberOf, so the path value has to go through numbered before it
    // can match a stored id.
    const payment = paymentsOf(world).find(({ id }) => id === world.numbered(at.id));
    if (!payment) return refuse(404, 'not_found');
    // A released payment leaves the list above unless it is also disputed or flagged.
    payment.isHeld = body.hold;
  }),
];
