import type { Dollars } from './money';
import type { Need, Needs } from './needs';

/** One line of a wallet's history. */
export interface WalletLedgerRecord {
  /** "free", "reply", "check", "ingest", "storage", "viewer"; any other is shown as it is. */
  kind: string;
  /** A positive amount adds to the balance. */
  amount: Dollars;
  created_at?: number | null;
  note?: string;
}

export interface WalletAnswer {
  wallet: { balance: Dollars };
  ledger: WalletLedgerRecord[];
}

export interface WalletCalls {
  'GET /wallet': { answer: WalletAnswer };
}

const walletLedgerNeeds = {
  amount: 'number',
  created_at: ['perhaps', 'number'],
} satisfies Need<WalletLedgerRecord>;

const walletNeeds = {
  wallet: { balance: 'number' },
  ledger: [walletLedgerNeeds],
} satisfies Need<WalletAnswer>;

export const walletAnswers = {
  'GET /wallet': walletNeeds,
} satisfies Needs<WalletCalls>;
