/** What counts as an address and as a code when somebody signs in by e-mail. */
import { toLatinDigits } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { ApiError } from './api-error';

export const CODE_LENGTH = 6;

/** Between two requests, unless the server names another time. */
export const WAIT_S = 60;

export const cleanAddress = (typed: string): string => typed.trim().toLowerCase();

export const isAddress = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text);

/** The code that a copied text holds: alone, however it is grouped, or as the only one of its length in a sentence. */
export function codeIn(text: string): string | null {
  const latin = toLatinDigits(text);
  const compact = latin.replace(/[\s-]/g, '');
  if (/^\d{6}$/.test(compact)) return compact;
  const [code, another] = latin.match(/(?<!\d)\d{6}(?!\d)/g) ?? [];
  return another === undefined ? (code ?? null) : null;
}

/** How long to wait before the next request, from the detail of the server's refusal. */
export function secondsToWait(detail: unknown): number {
  const seconds = Math.ceil(Number(detail));
  return Number.isFinite(seconds) && seconds > 0 ? seconds : WAIT_S;
}

/** For the mail to leave and the refusal to come back. */
const LEEWAY_S = 5;

/**
 * A code was refused because one has been mailed a moment ago, and that was since `begin`: by this very request. A browser
 * has sent it twice by itself, or its first answer was lost.
 */
export function isMailedSince(begin: number, error: unknown): boolean {
  if (!(error instanceof ApiError) || error.code !== 'wait') return false;
  const age = WAIT_S - Number(error.detail);
  return age <= (steadyNow() - begin) / 1_000 + LEEWAY_S;
}
