import { useRef } from 'react';
import { badAnswer } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import { once } from '@/lib/doubt';
import type { LessonRecord } from '@/lib/records';
import { loadCourse } from '../progress';

interface LessonDraft {
  title: string;
  section: string;
  about: string;
  source_url?: string;
}

type LinkDraft = LessonDraft & { source_url: string };

const readsAs =
  (draft: LessonDraft) =>
  ({ title, section, about }: LessonDraft): boolean =>
    title === draft.title && section === draft.section && about === draft.about;

/** The lesson made from each draft: one with the same text, or else one of those edited since. */
function madeOf(
  drafts: readonly LessonDraft[],
  lessons: readonly LessonRecord[],
): (LessonRecord | undefined)[] {
  const left = [...lessons];
  const same = drafts.map((draft) => {
    const place = left.findIndex(readsAs(draft));
    return place < 0 ? undefined : left.splice(place, 1)[0];
  });
  return same.map((lesson) => lesson ?? left.shift());
}

/**
 * Creates lessons only once. After a lost answer, it updates the ones that the server has made to
 * the current drafts, and sends only what is missing.
 */
export function useNewLessons(chatId: string) {
  /** All drafts that this form has sent. They identify its lessons, also after later edits. */
  const sent = useRef<LessonDraft[]>([]);

  /** The ids of the lessons that existed before. */
  const known = useRef<string[]>([]);

  const lessonIds = async () => {
    known.current = (await loadCourse(chatId)).lessons.map(({ id }) => id);
    return known.current;
  };

  async function settle<Draft extends LessonDraft>(drafts: readonly Draft[], before: string[]) {
    const { lessons } = await loadCourse(chatId);
    const own = lessons.filter(
      (lesson) => !before.includes(lesson.id) && sent.current.some(readsAs(lesson)),
    );
    const made = madeOf(drafts, own);
    for (const [i, draft] of drafts.entries()) {
      const lesson = made[i];
      if (lesson && !(readsAs(draft)(lesson) && lesson.source_url === draft.source_url))
        await ask('PATCH /lessons/:id', { id: lesson.id, body: draft });
    }
    return { made, missing: drafts.filter((_, i) => !made[i]) };
  }

  const sendOne = (draft: LessonDraft) => {
    sent.current.push(draft);
    return once(
      'POST /chats/:id/lessons',
      { id: chatId, body: draft },
      {
        about: `lessons of ${chatId}`,
        corrects: true,
        duplicates: true,
        before: lessonIds,
        made: async (before) => {
          const [found] = (await settle([draft], before)).made;
          return found ? { lesson: found } : null;
        },
      },
    );
  };

  /** Returns the new lesson's id. */
  const makeOne = async (draft: LessonDraft): Promise<string> => {
    const answer = await sendOne(draft);
    const lesson = answer?.lesson ?? (await settle([draft], known.current)).made[0];
    if (!lesson) throw badAnswer();
    return lesson.id;
  };

  const makeLink = (lesson: LinkDraft): Promise<unknown> => sendOne(lesson);
  const makeAll = async (lessons: LinkDraft[]): Promise<void> => {
    sent.current.push(...lessons);
    const body = { lessons };
    await once(
      'POST /chats/:id/lessons/bulk',
      { id: chatId, body },
      {
        about: `lessons of ${chatId}`,
        corrects: true,
        duplicates: true,
        before: lessonIds,
        made: async (before) => {
          body.lessons = (await settle(lessons, before)).missing;
          return body.lessons.length === 0 ? true : null;
        },
      },
    );
  };
  return { makeOne, makeLink, makeAll };
}
