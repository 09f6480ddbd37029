/** Pictures that have been shown. The image cache has them, so they appear at once. */
import { kvGet, kvKeep } from '@/lib/db/settings';
import { sessionSet } from '@/lib/store/session/session-memory';

const KEY = 'firstPictures';
/** How many of the first pictures are stored: the next start is likely to show them first too. */
const FIRST = 60;
/** Pictures come many at a time, so saving waits. */
const SAVE_MS = 2_000;

const atHand = sessionSet<string>();
kvGet<string[]>(KEY)?.forEach((uri) => atHand.add(uri));

const first = sessionSet<string>();
let saving: ReturnType<typeof setTimeout> | undefined;

export const isAtHand = (uri: string): boolean => atHand.has(uri);

/** With `isPrivate`, it isn't stored. */
export function noteAtHand(uri: string, isPrivate: boolean): void {
  atHand.add(uri);
  if (isPrivate || first.has(uri) || first.size >= FIRST) return;
  first.add(uri);
  clearTimeout(saving);
  saving = setTimeout(() => kvKeep(KEY, [...first]), SAVE_MS);
}

export const noteGone = (uri: string): void => void atHand.delete(uri);
