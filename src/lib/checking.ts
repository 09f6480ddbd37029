import { t } from '@/i18n';
import { getToken } from './api';
import { ApiError } from './api-error';
import { errText } from './error-texts';
import { toast, toastUnlessTold, toastWhile } from './toast';

/** The errors that checks have ended with. */
const failures = new WeakSet<object>();

/**
 * Shows a notice while `look` runs, then its success, even on another screen. The caller shows a
 * failure (`tellFailedCheck`).
 */
export async function announceCheck<Answer>(look: Promise<Answer>): Promise<Answer> {
  const session = getToken();
  try {
    const answer = await toastWhile(t('api.looking_up'), look);
    // The screen may replace this at once with a notice of its own.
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

/** The user has to look at the result. */
export const isInDoubt = isOneOf('unclear', 'done_before');
/** The press changed nothing, and nothing is wrong. */
const isNews = isOneOf('done_before', 'decided', 'not_pending');

export const tellError = (error: unknown): void =>
  toast(errText(error), isNews(error) ? 'ok' : 'err');

/** For a failure whose screen is gone: shows it only if the user was told of the check. */
export function tellFailedCheck(error: unknown): void {
  if (error instanceof Error && failures.delete(error)) toastUnlessTold(errText(error), 'err');
}
