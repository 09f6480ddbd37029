/** The message that the timeline has just jumped to lights up for a moment; there is never more than one. */
const FLASH_MS = 1150;

let flash: { key: string; serial: number } | null = null;
let serial = 0;
let timer: ReturnType<typeof setTimeout> | undefined;

const listeners = new Map<string, Set<() => void>>();

const keyOf = (chatId: string, seq: number) => `${chatId}:${seq}`;

/** A listener may come or go meanwhile: those of this moment are called. */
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

/** Another number for each flash, so that a second one on the same message starts anew; 0 while there is none. */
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
