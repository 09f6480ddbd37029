import { API, getToken } from '@/lib/api';
import type { LessonPlayRecord } from '@/lib/records';

export interface LessonStream {
  uri: string;
  contentType: string;
  headers?: Record<string, string>;
}

function isOwn(address: string): boolean {
  try {
    return new URL(address).origin === new URL(API).origin;
  } catch {
    return false;
  }
}

/**
 * Where the video is loaded from; null if that is impossible. The session's token goes only to the
 * API's own origin.
 */
export function streamOf(play: LessonPlayRecord): LessonStream | null {
  const uri = play.url || play.hls;
  if (!uri) return null;
  const contentType = play.content_type || 'hls';
  if (!play.session_required) return { uri, contentType };
  const token = getToken();
  if (token === null || !isOwn(uri)) return null;
  const authorization = play.media_authorization || `Bearer ${token}`;
  return { uri, contentType, headers: { Authorization: authorization } };
}

/** The second to start at: the given one, or where the user stopped. */
export function startOf(asked: string | undefined, stopped = 0): number {
  const start = asked === undefined ? stopped : Number(asked);
  return Number.isFinite(start) ? Math.max(0, start) : 0;
}

/** The viewer's name or text for the watermark. */
export const watermarkText = ({
  text,
  username,
  name,
  code,
}: NonNullable<LessonPlayRecord['watermark']>): string =>
  text || [username ? `@${username}` : name, code].filter(Boolean).join(' · ');
