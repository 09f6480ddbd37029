import { steadyNow } from '@/platform/time';
import { ApiError } from '../../api-error';
import { atSignOut } from '../session/session-memory';
import { state } from '../state';

/** A chat in slow mode that doesn't take the user's next message yet. */
interface Pause {
  until: number;
  /** As it was then: when the team changes it, the pause is over. */
  slowMode: number | undefined;
  timer: ReturnType<typeof setTimeout>;
}

const pauses = new Map<string, Pause>();
atSignOut(() => {
  for (const { timer } of pauses.values()) clearTimeout(timer);
  pauses.clear();
});

const slowModeOf = (chatId: string) => state().chats[chatId]?.slow_mode;

/** The server says how many seconds are left; undefined for any other failure. */
export const secondsOfSlowMode = (error: unknown): number | undefined =>
  error instanceof ApiError && error.code === 'slow_mode' && typeof error.detail === 'number'
    ? error.detail
    : undefined;

/** Waits for the chat to take the next message; `then` sends what waits. */
export function pauseSending(chatId: string, seconds: number, then: () => void): void {
  clearTimeout(pauses.get(chatId)?.timer);
  const wait = seconds * 1_000;
  pauses.set(chatId, {
    until: steadyNow() + wait,
    slowMode: slowModeOf(chatId),
    timer: setTimeout(then, wait),
  });
}

/** Fails as the server would, while it is known what it would say. */
export function checkSlowMode(chatId: string): void {
  const pause = pauses.get(chatId);
  const left = (pause?.until ?? 0) - steadyNow();
  if (left <= 0 || pause?.slowMode !== slowModeOf(chatId)) return;
  throw new ApiError(429, 'slow_mode', Math.ceil(left / 1_000));
}
