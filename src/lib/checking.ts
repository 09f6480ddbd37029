import { t } from '@/i18n';
import { getToken } from './api';
import { ApiError } from './api-error';
import { errText } from './error-texts';
import { toast, toastUnlessTold, toastWhile } from './toast';

/** What checks have ended with. */
const failures = new WeakSet<object>();

/**
 * Says so for as long as the answer is being looked for. Whoever was told that hears the result, wherever they are by
 * then: a success here, a failure where it is caught (`tellFailedCheck`).
 */
export async function saying<Answer>(look: Promise<Answer>): Promise<Answer> {
  const session = getToken();
  try {
    const answer = await toastWhile(t('api.looking_up'), look);
    // A screen with better words puts them in its place at once.
    if (session !== null && getToken() === session) toastUnlessTold(t('api.went_through'));
    return answer;
  } catch (error) {
    if (error instanceof Error) failures.add(error);
    throw error;
  }
}

const isOneOf =
  (...codes: string[]) =>
  (error: unknown): boolean =>
    error instanceof ApiError && codes.includes(error.code);

/** Whoever pressed has to look for themselves. */
export const isInDoubt = isOneOf('unclear', 'done_before');
/** Nothing came of the press, and nothing is wrong. */
const isNews = isOneOf('done_before', 'decided', 'not_pending');

export const tellError = (error: unknown): void =>
  toast(errText(error), isNews(error) ? 'ok' : 'err');

/** For a failure that its screen can't tell any more: only a check was announced, so only its end is told. */
export function tellFailedCheck(error: unknown): void {
  if (error instanceof Error && failures.delete(error)) toastUnlessTold(errText(error), 'err');
}
