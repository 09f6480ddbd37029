/*
 * Follows a signal from the texts typed into the form to the values that are sent. `outcomeOf`
 * gives a computed signal or the key of a problem, and `inputOf` gives what the server receives.
 * The base form has no stop, but its preset ratio of 2 makes it complete.
 */
import {
  derivesStop,
  EMPTY_SIGNAL,
  inputOf,
  outcomeOf,
  placeAmongTargets,
  ratioOf,
  type SignalForm,
  withTarget,
} from '@/ui/signals/signal-form';

const target = (value: string, id = 1, mode: 'price' | 'pct' = 'price') => ({ id, mode, value });
/** Gold, bought at 100 with a target at 110. */
const form = (more: Partial<SignalForm> = {}): SignalForm => ({
  ...EMPTY_SIGNAL,
  symbol: 'XAUUSD',
  entry: '100',
  targets: [target('110')],
  ...more,
});
const problemOf = (written: SignalForm) => {
  const outcome = outcomeOf(written);
  return outcome.signal === null ? outcome.problem : null;
};

// The empty target takes no place among the targets, so the second one counts as the first. Its
// distance of 10 divided by the ratio 2 puts the stop at 95.
test('with a ratio the first filled target sets the stop', () => {
  const written = form({ targets: [target(''), target('110', 2)] });
  expect(outcomeOf(written).signal).toMatchObject({ sl: 95, sl_pct: 5, tps: [110], tp_pcts: [10] });
  expect([1, 2].map((id) => placeAmongTargets(written, id))).toEqual([-1, 0]);
});

// The last column tells whether the stop follows from the ratio, which also needs a filled target.
// A typed ratio replaces the chip, even when it can't be read: `.` gives null and not the preset
// 2.
test.each<[string, Partial<SignalForm>, number | null, boolean]>([
  ['a chip', { ratio: 3 }, 3, true],
  ['none', { ratio: 0 }, null, false],
  ['a typed one', { customRatio: '1,5' }, 1.5, true],
  ['one typed in Arabic digits', { customRatio: '\u0661\u066b\u0665' }, 1.5, true],
  ['a typed text that is no number', { customRatio: '.' }, null, false],
  ['a ratio before any target', { targets: [target('')] }, 2, false],
])('the ratio of a signal: %s', (_, more, ratio, derives) => {
  expect([ratioOf(form(more)), derivesStop(form(more))]).toEqual([ratio, derives]);
});

// Each case spoils one field of the valid form. Without a ratio, nothing is left to give the stop.
test.each<[Partial<SignalForm>, string | null]>([
  [{ symbol: '' }, 'signal.enterAnAssetSymbolLikeXauusdNew'],
  [{ entry: '' }, 'signal.enterAnEntryPriceNew'],
  [{ customRatio: '25' }, 'signal.enterARatioFrom01ToNew'],
  [{ ratio: 0 }, 'signal.setAStopLossOrChooseANew'],
  [{ side: 'sell' }, 'signal.targetsMustFollowTheTradeDirectionEachNew'],
  [{}, null],
])('a signal with %j has the problem %s', (more, problem) => {
  expect(problemOf(form(more))).toBe(problem);
});

// The stop stays null and the target stays a percentage. Only the texts are turned into numbers
// and the note is trimmed.
test('a signal is sent as typed, and the server computes the rest', () => {
  const written = form({ targets: [target('10', 1, 'pct')], note: ' half first ' });
  expect(inputOf(written)).toEqual({
    symbol: 'XAUUSD',
    side: 'buy',
    entry: 100,
    sl: null,
    tps: [{ mode: 'pct', value: 10 }],
    rr: 2,
    order: 'market',
    note: 'half first',
  });
});

test('a new target takes the unit of the last one, and there are three at most', () => {
  // `withTarget` gives the new target the next free id, here 2, and an empty value.
  const two = form(withTarget(form({ targets: [target('10', 1, 'pct')] })));
  expect(two.targets.at(-1)).toEqual(target('', 2, 'pct'));
  const three = form(withTarget(two));
  expect(withTarget(three).targets).toHaveLength(3);
});
