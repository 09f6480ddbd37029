/** Highlights the message that the timeline has just jumped to, one at a time. */
const FLASH_MS = 1150;

let flash: { key: string; serial: number } | null = null;
let serial = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

const listeners = new Map<string, Set<() => void>>();

const keyOf = (chatId: string, seq: number) => `${chatId}:${seq}`;

/** Copies the set, since listeners may be added or removed while it runs. */
const notify = (key: string) => [...(listeners.get(key) ?? [])].forEach((listener) => listener());

export function triggerJumpFlash(chatId: string, seq: number): void {
  const before = flash?.key;
  const key = keyOf(chatId, seq);
  serial += 1;
  flash = { key, serial };
  clearTimeout(timer);
  timer = setTimeout(clearJumpFlash, FLASH_MS);
  if (before !== undefined && before !== key) notify(before);
  notify(key);
}

export function clearJumpFlash(): void {
  clearTimeout(timer);
  const ended = flash;
  flash = null;
  if (ended) notify(ended.key);
}

/**
 * The number of the current flash, or 0. Each flash has its own, so that a second one on the same
 * message restarts the animation.
 */
export const jumpFlashSerial = (chatId: string, seq: number): number =>
  flash?.key === keyOf(chatId, seq) ? flash.serial : 0;

export function subscribeJumpFlash(chatId: string, seq: number, listener: () => void): () => void {
  const key = keyOf(chatId, seq);
  const own = listeners.get(key) ?? new Set();
  listeners.set(key, own.add(listener));
  return () => {
    own.delete(listener);
    if (own.size === 0 && listeners.get(key) === own) listeners.delete(key);
  };
}
