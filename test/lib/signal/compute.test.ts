/*
 * Feeds variations of one valid signal to `computeSignal` and checks the computed fields or the
 * code of the error. The base signal risks 5 to gain 10, so its ratio is 2. Most cases change just
 * what they are about and keep the rest of that signal.
 */
import type { SignalInput } from '@/lib/records';
import { computeSignal, digitsOf, round } from '@/lib/signal';

const price = (value: number) => ({ mode: 'price', value }) as const;
/**
 * A distance from the entry in percent. For a sale at 1.085, a stop of 0.5 lies at 1.090425 before
 * rounding.
 */
const pct = (value: number) => ({ mode: 'pct', value }) as const;

/** A buy of gold at 100 with the stop at 95 and a target at 110. */
const input = (changes: Partial<SignalInput> = {}): SignalInput => ({
  symbol: 'XAUUSD',
  side: 'buy',
  entry: 100,
  sl: price(95),
  tps: [price(110)],
  rr: null,
  order: 'market',
  note: '',
  ...changes,
});

test('a signal gets all its fields, cleaned and computed', () => {
  const typed = { symbol: ' xau usd! ', order: 'limit', note: 'n'.repeat(501) } as const;
  expect(computeSignal(input(typed))).toEqual({
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 100,
    sl: 95,
    tps: [110],
    rr: 2,
    sl_pct: 5,
    tp_pcts: [10],
    digits: 2,
    order: 'limit',
    note: 'n'.repeat(500),
    status: 'open',
    status_at: null,
    status_note: '',
  });
});

// The stop's distance is the target's divided by the ratio: 9.5 / 2 = 4.75 below 100.5 gives
// 95.75. Ratio and percentages come from rounded prices: the sale has its stop at 1.09 and its
// target at 1.074, so 0.011 / 0.005 = 2.2. A stop of 0.999 rounds to the entry 1, which leaves no
// distance to divide by and so no ratio.
test.each<[string, Partial<SignalInput>, object]>([
  ['the stop follows from the ratio', { sl: null, rr: 2 }, { sl: 95, sl_pct: 5 }],
  [
    'the stop from the ratio replaces a given one',
    { entry: 100.5, rr: 2 },
    { sl: 95.75, rr: 2, sl_pct: 4.73, tp_pcts: [9.45] },
  ],
  [
    'the target follows from the ratio',
    { tps: [], rr: 1.5 },
    { tps: [107.5], rr: 1.5, tp_pcts: [7.5] },
  ],
  [
    'a sale by percentages',
    { side: 'sell', entry: 1.085, sl: pct(0.5), tps: [pct(1)] },
    { digits: 3, sl: 1.09, tps: [1.074], rr: 2.2, sl_pct: 0.46, tp_pcts: [1.01] },
  ],
  [
    'a stop that rounds to the entry',
    { entry: 1, sl: pct(0.1), tps: [price(2)] },
    { sl: 1, rr: null, sl_pct: 0 },
  ],
  ['levels without a value', { tps: [price(-5), price(110), price(NaN)] }, { tps: [110] }],
  ['four targets', { tps: [110, 120, 130, 140].map(price) }, { tps: [110, 120, 130] }],
  ['no ratio', { rr: 0 }, { rr: 2 }],
  ['the smallest ratio', { sl: null, rr: 0.1, tps: [price(101)] }, { sl: 90 }],
])('computes a signal: %s', (_, changes, expected) => {
  expect(computeSignal(input(changes))).toMatchObject(expected);
});

// Where two things are wrong, the expected code shows which check comes first: symbol before
// entry, entry before ratio, and the stop's side before the targets. With a target at the entry,
// the ratio puts the stop there too, which is refused as the wrong side.
test.each<[string, Partial<SignalInput>]>([
  ['signal_symbol', { symbol: 'x', entry: 0 }],
  ['signal_entry', { entry: NaN, rr: 25 }],
  ['signal_entry', { entry: -1 }],
  ['signal_rr', { rr: 25 }],
  ['signal_rr', { rr: -2 }],
  ['signal_rr', { rr: NaN }],
  ['signal_sl', { sl: null, tps: [] }],
  ['signal_tp', { tps: [] }],
  ['signal_sl_side', { sl: price(101), tps: [price(90)] }],
  ['signal_sl_side', { side: 'sell' }],
  ['signal_sl_side', { sl: pct(100) }],
  ['signal_sl_side', { rr: 2, tps: [price(100)] }],
  ['signal_tp_order', { tps: [price(110), price(105)] }],
  ['signal_tp_order', { side: 'sell', sl: null, rr: 2 }],
  ['signal_tp_order', { side: 'sell', sl: price(105), tps: [pct(100)] }],
])('refuses a signal with %s: %j', (code, changes) => {
  expect(() => computeSignal(input(changes))).toThrow(code);
});

test('prices have as many decimals as the entry, and are rounded by their binary value', () => {
  const entries = [100, 1.1, 1.12345, 0.000012345678, 5e-7, 1.5e-7];
  expect(entries.map(digitsOf)).toEqual([2, 2, 5, 8, 2, 4]);
  // 0.125 is exact in binary and rounds up, whereas 1.005 is stored slightly below its decimal
  // value and rounds down.
  expect([round(0.125, 2), round(1.005, 2)]).toEqual([0.13, 1]);
});
