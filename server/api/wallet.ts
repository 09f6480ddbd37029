/*
 * Keeps a ledger for each account and works out the balance from its lines on demand, so there is
 * no stored total to keep in step.
 */
import type { WalletLedgerRecord } from '../../src/lib/records';
import { type Dollars, dollars } from '../../src/lib/records/money';
import { route } from '../router';
import { inWorld, type World } from '../world';

type Line = WalletLedgerRecord & { created_at: number };

/** Account -> its wallet's history, newest first. */
const walletsOf = inWorld(() => new Map<string, Line[]>());

export function walletBalance(world: World, account: string): Dollars {
  const lines = walletsOf(world).get(account) ?? [];
  // Adds whole millionths, because fractions would drift: 0.1 and 0.2 become 100000 and 200000,
  // which give exactly 0.3.
  const millionths = lines.reduce((sum, { amount }) => sum + Math.round(amount * 1e6), 0);
  return dollars(millionths / 1e6);
}

/** Adds to a wallet, or takes from it when the amount is below 0. */
export function bookInWallet(
  world: World,
  account: string,
  { at = world.now(), ...line }: Omit<WalletLedgerRecord, 'created_at'> & { at?: number },
) {
  // The new line goes in front, and the sort is stable, so of lines with equal times the latest
  // booked stays first.
  const lines = [{ ...line, created_at: at }, ...(walletsOf(world).get(account) ?? [])];
  walletsOf(world).set(
    account,
    lines.sort((a, b) => b.created_at - a.created_at),
  );
}

export const walletRoutes = [
  route('GET', '/wallet', {}, ({ world, me }) => ({
    wallet: { balance: walletBalance(world, me) },
    ledger: walletsOf(world).get(me) ?? [],
  })),
];
