import type { Done } from './contract';
import type { Need, Needs } from './needs';
import { userNeeds, type UserRecord } from './user';

export type SignalStatus = 'open' | 'tp1' | 'tp2' | 'tp3' | 'sl' | 'closed' | 'cancelled';

/** A stop or a target as the author gave it: the price itself, or how far from the entry it lies. */
export interface SignalLevel {
  mode: 'price' | 'pct';
  value: number;
}

/** What the author of a signal typed. The server works out the rest. */
export interface SignalInput {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  /** Null when it follows from the ratio. */
  sl: SignalLevel | null;
  tps: SignalLevel[];
  /** How much is to be won for each 1 at risk. */
  rr: number | null;
  order: 'market' | 'limit';
  note: string;
}

export interface SignalRecord {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  sl: number;
  tps: number[];
  /** Null when the stop stands at the entry. */
  rr: number | null;
  /** How far the stop and the targets are from the entry, in percent of it. */
  sl_pct: number;
  tp_pcts: number[];
  /** The decimals with which its prices are shown. */
  digits: number;
  order: 'market' | 'limit';
  note: string;
  status: SignalStatus;
  status_at: number | null;
  status_note: string;
  /** From the server alone: the stop was moved to the entry. */
  be?: boolean;
  /** From the server alone: the user may say what became of the signal. */
  can_update?: boolean;
}

export interface SignalStatsRecord {
  /** In whole percent. */
  win_rate: number | null;
  wins: number;
  losses: number;
  open: number;
  closed: number;
  cancelled: number;
  net_pct: number;
  recent: {
    seq: number;
    side: 'buy' | 'sell';
    symbol: string;
    status: SignalStatus;
    at: number;
    result_pct: number | null;
  }[];
}

export type SignalPosters = 'owner' | 'admins' | 'list' | 'everyone';

export interface SignalsModeRecord {
  signals: boolean;
  /** Who may post them. */
  who: SignalPosters;
  /** Those who may where only listed people may. */
  posters: UserRecord[];
}

export interface SignalCalls {
  'POST /chats/:id/signals': {
    body: SignalInput;
    answer: Done;
    repeat: 'after a look';
  };
  'GET /chats/:id/signals-mode': { answer: SignalsModeRecord };
  'PUT /chats/:id/signals-mode': {
    body: { enabled?: boolean; who?: 'owner' | 'admins' | 'list' | 'everyone'; posters?: string[] };
    answer: SignalsModeRecord;
    repeat: 'freely';
  };
  'GET /chats/:id/signal-stats': { answer: SignalStatsRecord };
}

const signalsModeNeeds = {
  signals: 'flag',
  posters: ['every', userNeeds],
} satisfies Need<SignalsModeRecord>;

const signalStatsNeeds = {
  win_rate: ['or null', 'number'],
  wins: 'number',
  losses: 'number',
  open: 'number',
  closed: 'number',
  cancelled: 'number',
  net_pct: 'number',
  recent: [
    {
      seq: 'number',
      symbol: 'text',
      status: 'text',
      at: 'number',
      result_pct: ['or null', 'number'],
    },
  ],
} satisfies Need<SignalStatsRecord>;

export const signalAnswers = {
  'GET /chats/:id/signals-mode': signalsModeNeeds,
  'PUT /chats/:id/signals-mode': signalsModeNeeds,
  'GET /chats/:id/signal-stats': signalStatsNeeds,
} satisfies Needs<SignalCalls>;
