export type SignalStatus = 'open' | 'tp1' | 'tp2' | 'tp3' | 'sl' | 'closed' | 'cancelled';

export interface SignalRecord {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  sl: number;
  tps: number[];
  rr: number | null;
  sl_pct: number;
  tp_pcts: number[];
  digits: number;
  order: 'market' | 'limit';
  note: string;
  status: SignalStatus;
  status_at: number | null;
  status_note: string;
  /** The stop was moved to the entry. */
  be: boolean;
  can_update: boolean;
}
