import { ask } from '@/lib/ask';
import type { NameCheckAnswer } from '@/lib/records';
import { useLoad } from '../loading/use-load';
import { useSettled } from './use-settled';

const PAUSE_MS = 350;

/** What stays of the text that is typed as a username or as a public link. */
export const typedHandle = (text: string): string => text.replace(/\W/g, '').toLowerCase();

/**
 * Asks the server at this address, once it has stood still, whether a name can be had; null asks nothing. The answer is
 * null while it isn't known: saving will tell.
 */
export function useNameCheck(question: string | null): NameCheckAnswer | null {
  const isTyped = useSettled(question, PAUSE_MS) === question;
  const { loaded } = useLoad(isTyped ? question : null, () =>
    ask<NameCheckAnswer | null>('GET', question!),
  );
  return loaded.kind === 'ready' ? loaded.value : null;
}
