/** Signs a computer in with the account's phone. The desktop shell makes the server calls. */

import { lang, t } from '@/i18n';
import { desktop } from '@/platform/desktop';
import { ApiError } from './api-error';
import { errText } from './error-texts';
import { router } from './navigation';
import type { SignInAnswer } from './records';
import { finishDeviceLogin } from './store';

const FIRST_POLL_MS = 800;
const POLL_MS = 1_700;
/** The wait ends after this many failures in a row. */
const MOST_FAILURES = 3;

/** The fields tell the kinds apart; check them in this order. */
export type DesktopLinkAnswer =
  | SignInAnswer
  /** A link that waits for the phone, where the user types `code`. Replaced after `ttl_ms`. */
  | { id: string; code?: string; ttl_ms?: number }
  /** Whether computers can be linked at all. */
  | { enabled: boolean }
  | { status: string };

/** Throws the failures that the shell returns as answers. */
export function checkDesktopResult(answer: unknown): DesktopLinkAnswer {
  const { error, status, detail } = (answer ?? {}) as Record<string, unknown>;
  if (typeof error === 'string') throw new ApiError(Number(status), error, detail);
  return (answer ?? { status: '' }) as DesktopLinkAnswer;
}

/** Starts a link. Without an e-mail address, the answer has a code to type on the phone. */
export async function beginLink(email: string | null, code: string | null) {
  return checkDesktopResult(await desktop?.beginLink?.(email, code, lang));
}

/** Ends the link that the shell is working on. */
export function closeLink(): void {
  void Promise.resolve(desktop?.closeLink?.()).catch(() => undefined);
}

/** Signs in with the e-mail code, at once or after the phone's approval. */
export async function signInByEmailOnDesktop(email: string, code: string): Promise<void> {
  const answer = await beginLink(email, code);
  if ('token' in answer) await finishDeviceLogin(answer);
  else if ('id' in answer) {
    router.push({ pathname: '/(auth)/desktop-link', params: { id: answer.id } });
  }
}

interface LinkEnd {
  /** Receives the text that says why the wait ended. */
  failed: (text: string) => void;
  /** The link has expired. */
  lapsed: (error: ApiError) => void;
}

/** Waits for the phone's decision and signs in with it. The returned function ends the wait. */
export function awaitApproval(id: string, end: LinkEnd): () => void {
  let isWanted = true;
  let failures = 0;
  let timer = setTimeout(() => void poll(), FIRST_POLL_MS);

  async function poll() {
    try {
      const answer = checkDesktopResult(await desktop?.pollLink?.(id, lang));
      if (!isWanted) return;
      if ('token' in answer) return await finishDeviceLogin(answer);
      if ('status' in answer && answer.status === 'rejected') {
        return end.failed(t('deviceLink.declined'));
      }
      failures = 0;
    } catch (error) {
      if (!isWanted) return;
      if (error instanceof ApiError && error.status === 410) return end.lapsed(error);
      failures += 1;
      if (!(error instanceof ApiError) || failures === MOST_FAILURES) {
        return end.failed(errText(error));
      }
    }
    timer = setTimeout(() => void poll(), POLL_MS);
  }

  return () => {
    isWanted = false;
    clearTimeout(timer);
  };
}
