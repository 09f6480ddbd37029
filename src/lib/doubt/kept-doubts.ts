import { dateNow } from '@/platform/time';
import { keptMap } from '../db';

export interface KeptDoubt {
  before: unknown;
  /** The parameters of each call that got no answer. */
  sent: readonly object[];
  /**
   * Its press looked for the result to the end. Otherwise the server may still be working on it.
   */
  wasSought?: boolean;
}

const doubts = keptMap<KeptDoubt & { at: number }>('doubts');

/** The server never works longer than this: a result that is missing by then won't come. */
export const LONGEST_WORK_MS = 2 * 60_000;

/** Stores unanswered calls, in case the app is closed before their answer; null deletes them. */
export function keepDoubt(about: string, doubt: KeptDoubt | null): void {
  if (doubt) doubts.put(about, { ...doubt, at: dateNow() });
  else doubts.forget(about);
}

/** The doubt that was stored before the app was closed, if it is recent enough. */
export function keptDoubt(about: string): KeptDoubt | undefined {
  const kept = doubts.get(about);
  return kept && Math.abs(dateNow() - kept.at) < LONGEST_WORK_MS ? kept : undefined;
}
