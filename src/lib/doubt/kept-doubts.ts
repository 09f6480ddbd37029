import { dateNow } from '@/platform/time';
import { keptMap } from '../db';

export interface KeptDoubt {
  before: unknown;
  /** Each call that got no answer, as it was given. */
  sent: readonly object[];
  /** Its press had the time to look for it to the end. Otherwise the server may still be at work on it. */
  wasSought?: boolean;
}

const doubts = keptMap<KeptDoubt & { at: number }>('doubts');

/** No server is at work for longer: what isn't there by then was never done. */
export const LONGEST_WORK_MS = 2 * 60_000;

/** Remembers what was sent and isn't answered yet, for when the app is closed before it is; null forgets it. */
export function keepDoubt(about: string, doubt: KeptDoubt | null): void {
  if (doubt) doubts.put(about, { ...doubt, at: dateNow() });
  else doubts.forget(about);
}

/** What the app was closed over. */
export function keptDoubt(about: string): KeptDoubt | undefined {
  const kept = doubts.get(about);
  return kept && Math.abs(dateNow() - kept.at) < LONGEST_WORK_MS ? kept : undefined;
}
