/**
 * Tells sessions apart: tabs share the storage, and another user may sign in in one tab while
 * another sleeps.
 */
import { secretMark } from '@/platform/secure-store';
import { steadyNow } from '@/platform/time';
import { PERF_LOCAL } from '../perf-switch';

export const TOKEN_NAME = 'pondo_token';

export type Mark = string | null | undefined;

/** Identifies the stored session without its token. Null: signed out; undefined: unknown. */
export const sessionMark = (): Promise<Mark> =>
  PERF_LOCAL ? Promise.resolve(undefined) : secretMark(TOKEN_NAME).catch(() => undefined);

// Read at once, so that the secure store opens while the database does.
let own = sessionMark();

/** The mark of this tab's session. */
export const ownMark = (): Promise<Mark> => own;

export const setOwnMark = (mark: Mark): void => {
  own = Promise.resolve(mark);
};

/** Another user can't sign in within this time. */
const MOMENT_MS = 1_000;
let current: Mark;
let readAt = 0;

/** Whether another session has replaced this one. */
export async function isReplaced(mark: Mark): Promise<boolean> {
  if (!mark || (mark === current && steadyNow() - readAt < MOMENT_MS)) return false;
  current = await sessionMark();
  readAt = steadyNow();
  return !!current && current !== mark;
}
