import type { Done } from './contract';
import type { Need, Needs } from './needs';
import { userNeeds, type UserRecord } from './user';

export type SignalStatus = 'open' | 'tp1' | 'tp2' | 'tp3' | 'sl' | 'closed' | 'cancelled';

/** A stop or a target as the author gave it: a price, or its distance from the entry. */
export interface SignalLevel {
  mode: 'price' | 'pct';
  value: number;
}

/** What the author of a signal entered. The server computes the rest. */
export interface SignalInput {
  symbol: string;
  side: 'buy' | 'sell';
  entry: number;
  /** Null if it is computed from `rr`. */
  sl: SignalLevel | null;
  tps: SignalLevel[];
  /** The reward for each 1 at risk. */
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
  /** Null if the stop is at the entry. */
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
  /** Set by the server only: the stop was moved to the entry. */
  be?: boolean;
  /** Set by the server only: the user may update the signal's status. */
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
  /** The people who may post if `who` is "list". */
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
