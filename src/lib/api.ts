import { lang } from '@/i18n';
import { inOneLine, withoutOverrides } from '@/i18n/text';
import { desktopRequestUrl, isDesktop } from '@/platform/desktop';
import { deleteOwnSecret, deleteSecret, readSecret, writeSecret } from '@/platform/secure-store';
import { ApiError, badAnswer } from './api-error';
import { BRAND } from './brand';
import { TOKEN_NAME } from './db/session-mark';
import { inOrder } from './in-order';
import { PERF_API, PERF_LOCAL, PERF_TOKEN } from './perf-switch';

/** Base address of the REST API, media and sockets, without a trailing slash. */
export const API = PERF_LOCAL ? PERF_API : BRAND.api;

/** Base address of the public site, for share links. */
export const SHARE = process.env.EXPO_PUBLIC_SITE_URL ?? 'https://kelvor.example';

/** Tells the server that this client understands support chats and private messages. */
export const APP_CAP = 'support, private';

export type SessionEndCode = 'unauthorized' | 'session_revoked' | 'session_expired';
type UnauthorizedHandler = (code: SessionEndCode) => void;

const endsSession = (code: string): code is SessionEndCode =>
  code === 'unauthorized' || code === 'session_revoked' || code === 'session_expired';

let token: string | null = null;
let onUnauthorized: UnauthorizedHandler | undefined;
/** The last token whose end was reported: many calls may fail together. */
let endedToken: string | null = null;

export const getToken = (): string | null => token;

/** Reads the stored token, once at start-up. */
export async function loadToken(): Promise<string | null> {
  token = PERF_LOCAL ? PERF_TOKEN : await readSecret(TOKEN_NAME);
  return token;
}

let changes = 0;
/** What the device is asked to keep: a sign-out ends a slow sign-in. */
const keepInOrder = inOrder();

/** Holds the token and keeps it on the device; null deletes it there. */
export async function setToken(next: string | null): Promise<void> {
  changes += 1;
  const change = changes;
  const keepsFirst = isDesktop && next !== null && !PERF_LOCAL;
  if (!keepsFirst) token = next;
  if (PERF_LOCAL) return;
  await keepInOrder(() =>
    next === null ? deleteSecret(TOKEN_NAME) : writeSecret(TOKEN_NAME, next),
  );
  if (keepsFirst && change === changes) token = next;
}

/**
 * Lets go of the session's token, here and on the device. False when the one that is kept there belongs to somebody who
 * has signed in in another tab meanwhile: it stays.
 */
export async function dropToken(): Promise<boolean> {
  const own = token;
  if (own === null || PERF_LOCAL) {
    await setToken(null);
    return true;
  }
  changes += 1;
  token = null;
  return keepInOrder(() => deleteOwnSecret(TOKEN_NAME, own));
}

export function setUnauthorizedHandler(handler: UnauthorizedHandler): UnauthorizedHandler {
  onUnauthorized = handler;
  return handler;
}

export const requestUrl = (url: string): string => desktopRequestUrl(url, API);

/** What names this client and its session to the server. */
export const sessionHeaders = (): Record<string, string> => ({
  'x-lang': lang,
  'x-app-cap': APP_CAP,
  ...(token === null ? {} : { authorization: `Bearer ${token}` }),
});

/** A request path whose inserted values are encoded: path`/chats/${id}/messages/${seq}`. */
export const path = (texts: TemplateStringsArray, ...values: (string | number)[]): string =>
  texts.reduce(
    (before, text, index) => before + encodeURIComponent(values[index - 1] ?? '') + text,
  );

const MAY_HOLD_OVERRIDES = /[\u202a-\u202e]|\\u202[a-e]/i;

const MAY_HOLD_BROKEN_NAMES = /(?:name|title|label|alias|sender)":\s*"(?:[^"\\]|\\[^n])*\\n/;
const NAME = /(?:name|title|label|alias|sender)$/;

/** What people write to each other stays as it is: emoji are marked by their place in it. */
function cleanName(field: string, value: unknown): unknown {
  if (typeof value !== 'string' || field === 'text') return value;
  const clean = withoutOverrides(value);
  return NAME.test(field) ? inOneLine(clean) : clean;
}

/** Exact names are for what has to go back to the server letter by letter: whoever draws them cleans them there. */
type Names = 'clean' | 'exact';

/**
 * What the server says, by whatever line it comes; null for what isn't JSON. Names of people, chats and files come out
 * without marks that would make them read as something else, and without line breaks that would push all else away.
 */
export const parseAnswer = (json: string, names: Names = 'clean'): unknown => {
  try {
    const isCleaned =
      names === 'clean' && (MAY_HOLD_OVERRIDES.test(json) || MAY_HOLD_BROKEN_NAMES.test(json));
    return JSON.parse(json, isCleaned ? cleanName : undefined);
  } catch {
    return null;
  }
};

/** `arrives` hears of the answer's beginning and of each part: on a weak line a long one takes its time. */
async function readText(response: Response, arrives?: () => void): Promise<string> {
  arrives?.();
  const parts = arrives && response.body?.getReader();
  if (!parts) return response.text();
  const decoder = new TextDecoder();
  let text = '';
  for (let part = await parts.read(); !part.done; part = await parts.read()) {
    arrives();
    text += decoder.decode(part.value, { stream: true });
  }
  return text + decoder.decode();
}

/**
 * Calls the server. Answers with its JSON, null when there is none; fails with an ApiError, also when called off. The
 * app's own calls go through `ask`, which knows what each carries and answers.
 */
export async function api(
  method: 'GET' | 'POST' | 'PUT' | 'PATCH' | 'DELETE',
  pathAndQuery: string,
  body?: unknown,
  names?: Names,
  calledOff?: AbortSignal,
  arrives?: () => void,
): Promise<unknown> {
  const usedToken = token;
  let response: Response;
  let text: string;
  try {
    const headers = sessionHeaders();
    if (body !== undefined) headers['content-type'] = 'application/json';
    const request: RequestInit = {
      method,
      headers,
      body: body === undefined ? undefined : JSON.stringify(body),
      signal: calledOff,
    };
    // A browser would keep some answers for good, such as the 301 or 410 of a line that isn't the server's.
    if (process.env.EXPO_OS === 'web') request.cache = 'no-store';
    response = await fetch(requestUrl(API + pathAndQuery), request);
    text = await readText(response, arrives); // an answer that breaks off is none
  } catch {
    throw new ApiError(0, 'offline');
  }
  // A hotel's network answers with its own page: nothing has been done, whatever the status says.
  if (response.ok && text.trimStart().startsWith('<')) throw badAnswer();
  const answer = parseAnswer(text, names);
  if (response.ok) return answer;

  const { error, detail } = (answer ?? {}) as { error?: unknown; detail?: unknown };
  const code = typeof error === 'string' && error !== '' ? error : 'server_error';
  if (
    response.status === 401 &&
    usedToken !== null &&
    usedToken === token &&
    usedToken !== endedToken &&
    onUnauthorized &&
    endsSession(code)
  ) {
    endedToken = usedToken;
    onUnauthorized(code);
  }
  throw new ApiError(response.status, code, detail);
}

/** The community wants its form filled in before anybody joins. */
export const needsJoinForm = (error: unknown): boolean =>
  error instanceof ApiError &&
  (error.code === 'answers_required' || error.code === 'rules_not_accepted');
