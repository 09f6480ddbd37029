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

/** What each draft has become: the lesson that reads the same, or else one of those that were corrected since. */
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
 * Makes lessons once. Where an answer got lost, what the server has made is brought to what is written by then, and
 * only what is missing is sent.
 */
export function useNewLessons(chatId: string) {
  /** By this form: what was made of it is the form's own, whatever has been corrected since. */
  const sent = useRef<LessonDraft[]>([]);

  /** Those that were there before. */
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

  /** Gives its id. */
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
