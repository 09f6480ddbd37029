import { secretMark } from '@/platform/secure-store';
import { PERF_LOCAL } from '../perf-switch';

export const TOKEN_NAME = 'pondo_token';

/** Identifies the stored session without its token. Null: signed out; undefined: unknown. */
export const sessionMark = (): Promise<string | null | undefined> =>
  PERF_LOCAL ? Promise.resolve(undefined) : secretMark(TOKEN_NAME).catch(() => undefined);
