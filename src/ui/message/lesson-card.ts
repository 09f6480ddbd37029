/** Picture and length of lessons that messages point at. */

import { ask } from '@/lib/ask';
import type { LessonCardRecord } from '@/lib/records';
import { steadyNow } from '@/platform/time';

const KEPT_MS = 60_000;
const MOST = 200;

interface Entry {
  request: Promise<LessonCardRecord>;
  expires: number;
}
/** In insertion order, to drop the oldest first. */
const entries = new Map<string, Entry>();

/** Includes the user, because answers differ between accounts. */
export const lessonCardKey = (userId: string, chatId: string, lessonId: string): string =>
  `${userId}:${chatId}:${lessonId}`;

/** Shares one request for a minute. After a failure, the next call sends another. */
export function loadLessonCard(
  userId: string,
  chatId: string,
  lessonId: string,
): Promise<LessonCardRecord> {
  const key = lessonCardKey(userId, chatId, lessonId);
  const held = entries.get(key);
  if (held && held.expires > steadyNow()) return held.request;
  const [oldest] = entries.keys();
  if (!held && entries.size >= MOST && oldest !== undefined) entries.delete(oldest);
  const entry = {
    request: ask('GET /chats/:id/lessons/:lesson/card', { id: chatId, lesson: lessonId }),
    expires: steadyNow() + KEPT_MS,
  };
  entries.set(key, entry);
  entry.request.catch(() => {
    if (entries.get(key) === entry) entries.delete(key);
  });
  return entry.request;
}
