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
/** The last token whose end was reported: many calls may fail at once. */
let endedToken: string | null = null;

export const getToken = (): string | null => token;

/** Reads the stored token, once at start-up. */
export async function loadToken(): Promise<string | null> {
  token = PERF_LOCAL ? PERF_TOKEN : await readSecret(TOKEN_NAME);
  return token;
}

let changes = 0;
/** Runs token writes one after another, so that a sign-out overrides a slow sign-in. */
const keepInOrder = inOrder();

/** Holds the token and stores it on the device; null deletes it there. */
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
 * Forgets the session's token, here and on the device. Returns false, and keeps the stored token,
 * if another tab has signed in with a different one meanwhile.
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

/** Headers that identify this client and its session to the server. */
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

/** Message texts stay unchanged: custom emoji are marked by their offset in them. */
function cleanName(field: string, value: unknown): unknown {
  if (typeof value !== 'string' || field === 'text') return value;
  const clean = withoutOverrides(value);
  return NAME.test(field) ? inOneLine(clean) : clean;
}

/** "exact" keeps names that go back to the server as they came; views have to clean them. */
type Names = 'clean' | 'exact';

/**
 * Parses a server response or socket frame; returns null if it isn't JSON. Removes direction
 * overrides from names of people, chats and files, so that they can't pass for others, and line
 * breaks, which would push other content away.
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

/** Calls `arrives` for each chunk: on a slow connection, a long response takes time. */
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
 * Calls the server and returns the JSON of the response, or null if it has none. Throws an
 * ApiError, also when aborted. App code uses `ask` instead, which knows each call's types.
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
    // Browsers cache some responses permanently, such as a 301 or 410 from a captive portal.
    if (process.env.EXPO_OS === 'web') request.cache = 'no-store';
    response = await fetch(requestUrl(API + pathAndQuery), request);
    text = await readText(response, arrives); // a response that breaks off counts as none
  } catch {
    throw new ApiError(0, 'offline');
  }
  // An HTML page comes from a captive portal: nothing has been done, whatever the status.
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

/** The user has to fill in the community's form before joining. */
export const needsJoinForm = (error: unknown): boolean =>
  error instanceof ApiError &&
  (error.code === 'answers_required' || error.code === 'rules_not_accepted');
