/**
 * Computes a complete trading signal from the author's input. The local server uses it too, so it
 * must not import code; the package.json beside it makes Node read it as a module.
 */
import type { SignalInput, SignalLevel, SignalRecord } from '../records';

export type SignalErrorCode =
  | 'signal_symbol'
  | 'signal_entry'
  | 'signal_rr'
  | 'signal_sl'
  | 'signal_tp'
  | 'signal_sl_side'
  | 'signal_tp_order';

/** `message` is the code of the first error. */
export class SignalError extends Error {
  constructor(code: SignalErrorCode) {
    super(code);
  }
}

export const LONGEST_SYMBOL = 20;
export const LONGEST_NOTE = 500;
export const MOST_TARGETS = 3;
const RATIOS = { least: 0.1, most: 20 };

/** The text in capitals, without characters that no symbol has. */
export const symbolIn = (text: string): string => text.toUpperCase().replace(/[^A-Z0-9./_-]/g, '');

/** The decimals of a price, as many as signals show. */
export const digitsOf = (price: number): number =>
  Math.min(8, Math.max(2, String(price).split('.')[1]?.length ?? 0));

/** Rounds halves away from zero. Most prices that look like halves are stored slightly off. */
export const round = (x: number, decimals: number): number => Number(x.toFixed(decimals));

/** How far `price` is from `entry`, in percent of the entry. */
export const pctOf = (entry: number, price: number): number =>
  (Math.abs(price - entry) / entry) * 100;

/** The direction in which the price must move to win. */
const wayOf = (side: unknown): 1 | -1 => (side === 'sell' ? -1 : 1);

export function priceFrom(
  entry: number,
  side: SignalInput['side'],
  kind: 'sl' | 'tp',
  { mode, value }: SignalLevel,
): number {
  if (mode === 'price') return value;
  const away = wayOf(side) * (kind === 'tp' ? 1 : -1);
  return entry * (1 + (away * value) / 100);
}

/** Levels without a valid value are ignored. */
const counts = (level: SignalLevel | null | undefined): level is SignalLevel =>
  !!level &&
  (level.mode === 'price' || level.mode === 'pct') &&
  Number.isFinite(Number(level.value)) &&
  Number(level.value) > 0;

function ratioOf(rr: number | null | undefined): number | null {
  if (rr === null || rr === undefined || rr === 0) return null;
  const ratio = Number(rr);
  if (ratio >= RATIOS.least && ratio <= RATIOS.most) return ratio;
  throw new SignalError('signal_rr');
}

/**
 * The prices of stop and targets. With a ratio, the stop follows from the first target, or the
 * target from the stop.
 */
function levelsOf(input: SignalInput, entry: number) {
  const { side, sl, tps } = input;
  const way = wayOf(side);
  const ratio = ratioOf(input.rr);
  const price = (kind: 'sl' | 'tp', { mode, value }: SignalLevel) =>
    priceFrom(entry, side, kind, { mode, value: Number(value) });

  const targets = (tps ?? [])
    .filter(counts)
    .slice(0, MOST_TARGETS)
    .map((level) => price('tp', level));
  const stop = counts(sl) ? price('sl', sl) : null;
  const [first] = targets;
  if (ratio === null) return { stop, targets };
  if (first !== undefined)
    return { stop: entry - (way * Math.abs(first - entry)) / ratio, targets };
  if (stop !== null) return { stop, targets: [entry + way * Math.abs(entry - stop) * ratio] };
  return { stop, targets };
}

/** Throws a `SignalError` if the input is invalid. */
export function computeSignal(input: SignalInput): SignalRecord {
  const symbol = symbolIn(input.symbol ?? '').slice(0, LONGEST_SYMBOL);
  if (symbol.length < 2) throw new SignalError('signal_symbol');
  const entry = Number(input.entry);
  if (!Number.isFinite(entry) || entry <= 0) throw new SignalError('signal_entry');

  const way = wayOf(input.side);
  const { stop, targets } = levelsOf(input, entry);
  if (stop === null) throw new SignalError('signal_sl');
  if (targets.length === 0) throw new SignalError('signal_tp');
  if (way * (entry - stop) <= 0 || stop <= 0) throw new SignalError('signal_sl_side');
  let last = entry;
  for (const target of targets) {
    if (way * (target - last) <= 0 || target <= 0) throw new SignalError('signal_tp_order');
    last = target;
  }

  const digits = digitsOf(entry);
  const sl = round(stop, digits);
  const tps = targets.map((target) => round(target, digits));
  return {
    symbol,
    side: way === 1 ? 'buy' : 'sell',
    entry,
    sl,
    tps,
    rr: sl === entry ? null : round(Math.abs(tps[0]! - entry) / Math.abs(sl - entry), 2),
    sl_pct: round(pctOf(entry, sl), 2),
    tp_pcts: tps.map((target) => round(pctOf(entry, target), 2)),
    digits,
    order: input.order === 'limit' ? 'limit' : 'market',
    note: (input.note ?? '').slice(0, LONGEST_NOTE),
    status: 'open',
    status_at: null,
    status_note: '',
  };
}
