import type { NameCheckAnswer } from '@/lib/records';
import { useLoad } from '../loading/use-load';
import { useSettled } from './use-settled';

const PAUSE_MS = 350;

/** What stays of the text that is typed as a username or as a public link. */
export const typedHandle = (text: string): string => text.replace(/\W/g, '').toLowerCase();

/**
 * Asks the server, once the name has stood still, whether it can be had; null asks nothing. The answer is null while it
 * isn't known: saving will tell.
 */
export function useNameCheck(
  name: string | null,
  check: (name: string) => Promise<NameCheckAnswer>,
): NameCheckAnswer | null {
  const isTyped = useSettled(name, PAUSE_MS) === name;
  const { loaded } = useLoad(isTyped ? name : null, () => check(name!));
  return loaded.kind === 'ready' ? loaded.value : null;
}
