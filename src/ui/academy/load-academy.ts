import { path } from '@/lib/api';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { AcademyPageAnswer } from '@/lib/records';

/** An academy by its handle or its id, with its courses and their groups. */
export async function loadAcademy(ref: string): Promise<AcademyPageAnswer> {
  const answer = await ask<Partial<AcademyPageAnswer> | null>('GET', path`/academies/${ref}`);
  const { academy, courses = [], chats = [] } = answer ?? {};
  if (!academy) throw badAnswer();
  return { ...answer, academy, courses, chats };
}
