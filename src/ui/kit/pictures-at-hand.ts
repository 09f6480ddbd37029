/** Pictures that have been on the screen: the image cache has them, they come at once. */
import { kvGet, kvKeep } from '@/lib/db/settings';
import { sessionSet } from '@/lib/store/session/session-memory';

const KEY = 'firstPictures';
/** What a start shows first, the next one is likely to show first again. */
const FIRST = 60;
/** They come many at a time. */
const SAVE_MS = 2_000;

const atHand = sessionSet<string>();
kvGet<string[]>(KEY)?.forEach((uri) => atHand.add(uri));

const first = sessionSet<string>();
let saving: ReturnType<typeof setTimeout> | undefined;

export const isAtHand = (uri: string): boolean => atHand.has(uri);

/** `isPrivate`: the device doesn't remember it. */
export function noteAtHand(uri: string, isPrivate: boolean): void {
  atHand.add(uri);
  if (isPrivate || first.has(uri) || first.size >= FIRST) return;
  first.add(uri);
  clearTimeout(saving);
  saving = setTimeout(() => kvKeep(KEY, [...first]), SAVE_MS);
}

export const noteGone = (uri: string): void => void atHand.delete(uri);
