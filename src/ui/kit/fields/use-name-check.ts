import type { NameCheckAnswer } from '@/lib/records';
import { useLoad } from '../loading/use-load';
import { useSettled } from './use-settled';

const PAUSE_MS = 350;

/** Removes what a username or a public link can't have. */
export const typedHandle = (text: string): string => text.replace(/\W/g, '').toLowerCase();

/**
 * Asks the server whether a name is free, once typing pauses. A null name isn't checked. Returns
 * null while the answer is unknown; saving will tell.
 */
export function useNameCheck(
  name: string | null,
  check: (name: string) => Promise<NameCheckAnswer>,
): NameCheckAnswer | null {
  const isTyped = useSettled(name, PAUSE_MS) === name;
  const { loaded } = useLoad(isTyped ? name : null, () => check(name!));
  return loaded.kind === 'ready' ? loaded.value : null;
}
