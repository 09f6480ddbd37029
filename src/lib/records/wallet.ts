import type { Dollars } from './money';

/** One line of a wallet's history. */
export interface WalletLedgerRecord {
  /** "free", "reply", "check", "ingest", "storage", "viewer"; any other is shown as it is. */
  kind: string;
  /** Above 0 it adds to the balance. */
  amount: Dollars;
  created_at: number;
  note?: string;
}

export interface WalletAnswer {
  wallet: { balance: Dollars };
  ledger: WalletLedgerRecord[];
}

export interface WalletCalls {
  'GET /wallet': WalletAnswer;
}
