import { openSocket } from '@/platform/socket';
import { uploadBytes } from '@/platform/upload';
import { API, getToken, parseAnswer, requestUrl, sessionHeaders } from './api';
import { ApiError } from './api-error';
import { isSupportChat } from './private-messages';

/**
 * A media key names a file: "c/<chat>/<file>" for a message's file, "e/<id>.<ext>" for a custom
 * emoji. Protected files are fetched with the session's headers and never cached.
 */
export const mediaUrl = (key: string): string => requestUrl(`${API}/m/${key}`);

/** Channels derived from a group. Their media are protected, but the keys don't show it. */
const protectedChannels = new Set<string>();

export const rememberProtectedChannel = (chatId: string): void => {
  protectedChannels.add(chatId);
};

/** The media key in a URL, or the bare key itself; '' if it isn't the app's own media. */
function ownMediaKey(urlOrKey: string): string {
  for (const prefix of [`${API}/m/`, mediaUrl('')]) {
    if (urlOrKey.startsWith(prefix)) return urlOrKey.slice(prefix.length).split(/[?#]/, 1)[0] ?? '';
  }
  return /^[A-Za-z_]+\//.test(urlOrKey) && !urlOrKey.includes('://') ? urlOrKey : '';
}

export function isProtectedMedia(urlOrKey: string): boolean {
  const [, chatId, file] = /^c\/([^/]+)\/([^/]+)$/.exec(ownMediaKey(urlOrKey)) ?? [];
  if (!chatId || !file) return false;
  return isSupportChat(chatId) || file.startsWith('p_') || protectedChannels.has(chatId);
}

/** The headers for a download; undefined for public media and for URLs of other servers. */
export function mediaHeaders(urlOrKey: string, force = false): Record<string, string> | undefined {
  if (getToken() === null || !ownMediaKey(urlOrKey)) return undefined;
  return force || isProtectedMedia(urlOrKey) ? sessionHeaders() : undefined;
}

export interface UploadProgress {
  onProgress?: (part: number) => void;
  signal?: AbortSignal;
}

interface SendOptions extends UploadProgress {
  /** Replaces the headers that every call has. */
  headers?: Record<string, string>;
}

/**
 * Sends a local file's bytes to the server. Only a 200 counts as success. If the connection breaks,
 * it throws the device's own error.
 */
export async function sendBytes<Answer>(
  method: 'POST' | 'PUT',
  pathAndQuery: string,
  file: string,
  mime: string,
  { headers = sessionHeaders(), ...progress }: SendOptions = {},
): Promise<Answer> {
  const { status, body } = await uploadBytes({
    file,
    method,
    url: API + pathAndQuery,
    headers: { ...headers, 'content-type': mime },
    ...progress,
  });
  const answer = parseAnswer(body);
  if (status === 200) return answer as Answer;
  const { error } = (answer ?? {}) as { error?: unknown };
  throw new ApiError(status, typeof error === 'string' && error ? error : 'upload_failed');
}

/** Turns the device's own error of a broken transfer into the app's "offline" error. */
export const transferred = <Answer>(transfer: Promise<Answer>): Promise<Answer> =>
  transfer.catch((error: unknown) => {
    throw error instanceof ApiError ? error : new ApiError(0, 'offline');
  });

/** Uploads a whole file to be stored: a message's file, an avatar or an emoji. */
export const uploadFile = <Answer>(
  file: string,
  parameters: Record<string, string>,
  mime: string,
  progress?: UploadProgress,
): Promise<Answer> =>
  sendBytes('POST', `/media?${new URLSearchParams(parameters).toString()}`, file, mime, progress);

/** The token goes into the query, because browsers can't send headers with a socket. */
export function openApiSocket(pathAndQuery: string): WebSocket {
  const { authorization: _token, ...headers } = sessionHeaders();
  const mark = pathAndQuery.includes('?') ? '&' : '?';
  const address = API.replace(/^http/, 'ws') + pathAndQuery;
  return openSocket(`${address}${mark}token=${encodeURIComponent(getToken() ?? '')}`, headers);
}
