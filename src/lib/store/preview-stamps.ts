import { sessionMap } from './session-memory';

/**
 * Each local change of a chat's preview gets a number, so that an answer requested before the change is known
 * to be older than it.
 */
const stamps = sessionMap<string, number>();
let counter = 0;

export function stampPreview(chatId: string): void {
  counter += 1;
  stamps.set(chatId, counter);
}

/** To be noted before a chat record is requested. */
export const previewStampNow = (): number => counter;

export const previewChangedSince = (chatId: string, stamp: number): boolean =>
  (stamps.get(chatId) ?? 0) > stamp;

export const forgetPreviewStamp = (chatId: string): void => {
  stamps.delete(chatId);
};
