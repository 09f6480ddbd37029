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
/** In the order in which they came. */
const entries = new Map<string, Entry>();

/** Answers depend on who asks: each account has its own. */
export const lessonCardKey = (userId: string, chatId: string, lessonId: string): string =>
  `${userId}:${chatId}:${lessonId}`;

/** One request for all who ask within a minute; a failed one is made again the next time. */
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
