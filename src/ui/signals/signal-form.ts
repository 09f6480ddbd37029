/** The rules of a signal that is being written. */
import type { TextKey } from '@/i18n';
import { plainNumber } from '@/i18n/typed-number';
import { once } from '@/lib/doubt';
import { posted } from '@/lib/posted';
import type { SignalInput, SignalLevel, SignalRecord } from '@/lib/records';
import { computeSignal, MOST_TARGETS, SignalError, type SignalErrorCode } from '@/lib/signal';

/** A stop or a target as it is typed. */
export interface LevelText {
  mode: SignalLevel['mode'];
  value: string;
}

export interface TargetRow extends LevelText {
  /** Stays the same when other rows are added or removed. */
  id: number;
}

export interface SignalForm {
  symbol: string;
  side: SignalInput['side'];
  entry: string;
  /** One of `RATIOS`; ignored while `customRatio` is set. */
  ratio: number;
  customRatio: string;
  targets: readonly TargetRow[];
  stop: LevelText;
  note: string;
  order: SignalInput['order'];
}

export const EMPTY_SIGNAL: SignalForm = {
  symbol: '',
  side: 'buy',
  entry: '',
  ratio: 2,
  customRatio: '',
  targets: [{ id: 1, mode: 'price', value: '' }],
  stop: { mode: 'price', value: '' },
  note: '',
  order: 'market',
};

export const SYMBOLS = ['XAUUSD', 'BTCUSDT', 'ETHUSDT', 'EURUSD', 'GBPUSD', 'US30', 'NAS100'];
/** The reward for each 1 at risk. With 0 the author sets both the stop and the targets. */
export const RATIOS = [0, 1, 1.5, 2, 3];

/** NaN for what is no number. */
const numberIn = (typed: string): number => Number(plainNumber(typed, 'exact') || NaN);

const counts = ({ value }: LevelText): boolean => {
  const number = numberIn(value);
  return Number.isFinite(number) && number > 0;
};
const levelIn = ({ mode, value }: LevelText): SignalLevel => ({ mode, value: numberIn(value) });

/** Null when the author sets the stop and the targets alone. */
export function ratioOf({ ratio, customRatio }: SignalForm): number | null {
  const chosen = customRatio === '' ? ratio : numberIn(customRatio);
  return Number.isNaN(chosen) || chosen === 0 ? null : chosen;
}

/** Whether the stop follows from the first target. */
export const derivesStop = (form: SignalForm): boolean =>
  ratioOf(form) !== null && form.targets.some(counts);

export const inputOf = (form: SignalForm): SignalInput => ({
  symbol: form.symbol,
  side: form.side,
  entry: numberIn(form.entry),
  sl: derivesStop(form) ? null : levelIn(form.stop),
  tps: form.targets.filter(counts).map(levelIn),
  rr: ratioOf(form),
  order: form.order,
  note: form.note.trim(),
});

const ERRORS: Readonly<Record<SignalErrorCode, TextKey>> = {
  signal_symbol: 'signal.enterAnAssetSymbolLikeXauusdNew',
  signal_entry: 'signal.enterAnEntryPriceNew',
  signal_sl: 'signal.setAStopLossOrChooseANew',
  signal_tp: 'signal.setAtLeastOneTargetNew',
  signal_sl_side: 'signal.theStopLossMustBeBelowTheNew',
  signal_tp_order: 'signal.targetsMustFollowTheTradeDirectionEachNew',
  signal_rr: 'signal.enterARatioFrom01ToNew',
};

/** The signal as members will see it, or the problem that is left. */
export type Outcome = { signal: SignalRecord } | { signal: null; problem: TextKey };

export function outcomeOf(form: SignalForm): Outcome {
  const typed = [
    form.entry,
    form.customRatio,
    form.stop.value,
    ...form.targets.map(({ value }) => value),
  ];
  if (typed.some((text) => plainNumber(text, 'exact') === null)) {
    return { signal: null, problem: 'common.whichNumber' };
  }
  try {
    return { signal: computeSignal(inputOf(form)) };
  } catch (error) {
    const code = error instanceof SignalError ? (error.message as SignalErrorCode) : 'signal_entry';
    return { signal: null, problem: ERRORS[code] };
  }
}

/** Index of a row among the valid targets; -1 if it isn't valid. */
export const placeAmongTargets = (form: SignalForm, id: number): number =>
  form.targets.filter(counts).findIndex((row) => row.id === id);

export const withTarget = ({ targets }: SignalForm): Pick<SignalForm, 'targets'> => {
  const last = targets.at(-1);
  if (!last || targets.length >= MOST_TARGETS) return { targets };
  const id = Math.max(...targets.map((row) => row.id)) + 1;
  return { targets: [...targets, { id, mode: last.mode, value: '' }] };
};

/** Whether a signal shows the same on its card as the one that was sent. */
const readsAs = (signal: SignalRecord, sent: SignalInput): boolean => {
  const shown = ({ symbol, side, entry, sl, tps, order, note }: SignalRecord) =>
    JSON.stringify([symbol, side, entry, sl, tps, order, note.trim()]);
  return shown(signal) === shown(computeSignal(sent));
};

export const postSignal = (chatId: string, signal: SignalInput) =>
  once(
    'POST /chats/:id/signals',
    { id: chatId, body: signal },
    posted(
      'signal',
      chatId,
      ({ signal, fwd }, { body }) => !!signal && !fwd && readsAs(signal, body),
    ),
  );
