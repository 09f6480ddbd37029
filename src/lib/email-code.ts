/** Rules for the address and the code of a sign-in by e-mail. */
import { toLatinDigits } from '@/i18n';
import { steadyNow } from '@/platform/time';
import { ApiError } from './api-error';

export const CODE_LENGTH = 6;

/** Seconds between two requests, unless the server names another time. */
export const WAIT_S = 60;

export const cleanAddress = (typed: string): string => typed.trim().toLowerCase();

export const isAddress = (text: string): boolean => /^[^\s@]+@[^\s@]+\.[^\s@]{2,}$/.test(text);

/** Finds the code in a copied text: the whole text, or its only six-digit number. */
export function codeIn(text: string): string | null {
  const latin = toLatinDigits(text);
  const compact = latin.replace(/[\s-]/g, '');
  if (/^\d{6}$/.test(compact)) return compact;
  const [code, another] = latin.match(/(?<!\d)\d{6}(?!\d)/g) ?? [];
  return another === undefined ? (code ?? null) : null;
}

/** Seconds until the next request is allowed, from the detail of the server's refusal. */
export function secondsToWait(detail: unknown): number {
  const seconds = Math.ceil(Number(detail));
  return Number.isFinite(seconds) && seconds > 0 ? seconds : WAIT_S;
}

/** Allows for the time to send the mail and return the refusal. */
const LEEWAY_S = 5;

/**
 * For the refusal "wait": whether the last code was mailed after `begin`, so by this very request.
 * A browser may have repeated the request, or its first answer was lost.
 */
export function isMailedSince(begin: number, error: unknown): boolean {
  if (!(error instanceof ApiError) || error.code !== 'wait') return false;
  const age = WAIT_S - Number(error.detail);
  return age <= (steadyNow() - begin) / 1_000 + LEEWAY_S;
}
