/** Moves the coloured part of a waveform with the sound. */

/** What the running animation was started with. */
export interface Progress {
  /** Time of the start, on the steady clock. */
  at: number;
  /** Position in the sound at that time, in seconds. */
  pos: number;
  total: number;
  isRunning: boolean;
}

export const AT_REST: Progress = { at: 0, pos: 0, total: 0, isRunning: false };

/** A report may differ from the animation by this many seconds without changing it. */
const AGREES = 0.35;
/** Up to this difference the animation continues from its place; beyond, it jumps. */
const IS_CLOSE = 1;
const NO_TIME_MS = 30;

export type ProgressStep =
  | { kind: 'go on' }
  | { kind: 'stand'; at: number }
  /** To the end within `ms`, first jumping to `from` if it is given. */
  | { kind: 'run'; from: number | null; ms: number };

export function progressStep(
  last: Progress,
  now: number,
  { playing, pos, total }: { playing: boolean; pos: number; total: number },
): { progress: Progress; step: ProgressStep } {
  const place = total > 0 ? Math.min(1, pos / total) : 0;
  if (!playing) {
    return { progress: { ...last, isRunning: false }, step: { kind: 'stand', at: place } };
  }
  const gap = Math.abs(last.pos + (now - last.at) / 1000 - pos);
  if (last.isRunning && last.total === total && gap < AGREES) {
    return { progress: last, step: { kind: 'go on' } };
  }
  const progress = { at: now, pos, total, isRunning: true };
  const ms = Math.max(0, total - pos) * 1000;
  if (total <= 0 || ms < NO_TIME_MS) return { progress, step: { kind: 'stand', at: place } };
  const from = last.isRunning && gap < IS_CLOSE ? null : place;
  return { progress, step: { kind: 'run', from, ms } };
}

const MADE_UP = Array.from(
  { length: 32 },
  (_, index) => 0.3 + 0.5 * Math.abs(Math.sin(1.7 * index)),
);

/** The view has room for 180 bars. A waveform with a hundred thousand would freeze the app. */
const MOST_BARS = 180;

/** The levels to draw, from 0 to 1; made-up ones for a sound without any. */
export const barsOf = (waveform: readonly number[] | null | undefined): readonly number[] =>
  waveform && waveform.length > 0 ? waveform.slice(0, MOST_BARS) : MADE_UP;
