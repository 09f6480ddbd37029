/** The loudness of a voice note, as its bars show it. */
export const LEVELS_KEPT = 60;
const WAVEFORM = 40;

const QUIET_DB = -60;

/** From 0.05 to 1. */
export const levelOf = (decibels: number | null): number =>
  Math.min(1, Math.max(0.05, ((decibels ?? QUIET_DB) + 55) / 50));

/** The note's bars: its last levels, stretched or averaged to a fixed number. */
export function waveformOf(levels: readonly number[]): number[] {
  const share = levels.length / WAVEFORM;
  return Array.from({ length: WAVEFORM }, (_, i) => {
    const from = Math.floor(i * share);
    const to = Math.max(from + 1, Math.floor((i + 1) * share));
    const heard = levels.slice(from, to);
    if (heard.length === 0) return 0.1;
    const mean = heard.reduce((sum, level) => sum + level, 0) / heard.length;
    return Math.round(mean * 100) / 100;
  });
}
