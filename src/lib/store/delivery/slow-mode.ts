import { steadyNow } from '@/platform/time';
import { ApiError } from '../../api-error';
import { atSignOut } from '../session/session-memory';
import { state } from '../state';

/** The time until a chat in slow mode accepts the user's next message. */
interface Pause {
  until: number;
  /** The setting at that time: if the team changes it, the pause ends. */
  slowMode: number | undefined;
  timer: ReturnType<typeof setTimeout>;
}

const pauses = new Map<string, Pause>();
atSignOut(() => {
  for (const { timer } of pauses.values()) clearTimeout(timer);
  pauses.clear();
});

const slowModeOf = (chatId: string) => state().chats[chatId]?.slow_mode;

/** The seconds left in slow mode; undefined for other errors. */
export const secondsOfSlowMode = (error: unknown): number | undefined =>
  error instanceof ApiError && error.code === 'slow_mode' && typeof error.detail === 'number'
    ? error.detail
    : undefined;

/** Pauses sending in a chat, then calls `then`. */
export function pauseSending(chatId: string, seconds: number, then: () => void): void {
  clearTimeout(pauses.get(chatId)?.timer);
  const wait = seconds * 1_000;
  pauses.set(chatId, {
    until: steadyNow() + wait,
    slowMode: slowModeOf(chatId),
    timer: setTimeout(then, wait),
  });
}

/** Throws the server's slow-mode error without a request while the pause lasts. */
export function checkSlowMode(chatId: string): void {
  const pause = pauses.get(chatId);
  const left = (pause?.until ?? 0) - steadyNow();
  if (left <= 0 || pause?.slowMode !== slowModeOf(chatId)) return;
  throw new ApiError(429, 'slow_mode', Math.ceil(left / 1_000));
}
