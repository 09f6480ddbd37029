/*
 * Moves and deletes lessons for a course's management, through the `show`, `reload` and `change`
 * that the caller hands in. A move appears on the screen at once and is sent afterwards, while a
 * deleted lesson leaves the list only when its request has succeeded. Moves share a counter, so
 * that one refused order also stops those queued behind it.
 */
import { useRef } from 'react';
import { t } from '@/i18n';
import { carryOut } from '@/lib/carry-out';
import { errText } from '@/lib/error-texts';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { type Load, showDialog, type useChanges } from '../../kit';
import { cancelUpload } from './running-uploads';

/** Moves a lesson up (-1) or down (1). At either end, the order stays. */
function movedLesson(lessons: readonly LessonRecord[], id: string, step: -1 | 1): LessonRecord[] {
  // An unknown id gives -1, and with a step of 1 the neighbour would then be the first lesson, so
  // `from` needs its own check.
  const from = lessons.findIndex((lesson) => lesson.id === id);
  const neighbour = lessons[from + step];
  if (from < 0 || !neighbour) return [...lessons];
  // `with` copies the array, so the given one stays as it is. Moving b down in [a, b, c] gives [a,
  // b, b], then [a, c, b].
  return lessons.with(from + step, lessons[from]!).with(from, neighbour);
}

interface Tools {
  show: Load<CourseRecord>['show'];
  /** Loads the results of a change. */
  reload: () => void;
  /** Sends changes one after another. */
  change: ReturnType<typeof useChanges>[1];
}

/** Moves and deletes lessons. */
export function useLessonList(chatId: string, { show, reload, change }: Tools) {
  /**
   * Numbers the orders, so that each is sent. After a refusal, the ones built on the refused order
   * are dropped.
   */
  const orders = useRef({ last: 0, refused: 0 });

  const move = (id: string, step: -1 | 1) => {
    // Filled by the updater below, so that the request sends exactly the order that was shown.
    let ids: string[] = [];
    show((course) => {
      const lessons = movedLesson(course.lessons, id, step);
      ids = lessons.map((lesson) => lesson.id);
      return { ...course, lessons };
    });
    orders.current.last += 1;
    const mine = orders.current.last;
    void change(
      `order ${mine}`,
      async () => {
        // If order 1 is refused while 2 and 3 wait, `refused` becomes 3 and both are skipped; the
        // next move is 4 and is sent again.
        if (mine > orders.current.refused)
          await carryOut('PUT /chats/:id/lessons/order', { id: chatId, body: { ids } });
      },
      {
        failed: (error, stays) => {
          orders.current.refused = orders.current.last;
          if (stays()) toast(errText(error), 'err');
          reload();
        },
      },
    );
  };

  const remove = async ({ id, video }: LessonRecord) => {
    const answer = await showDialog(
      t('course.manage.deleteLessonId'),
      video ? t('course.manage.theVideoWillAlsoBePermanentlyDeletedId') : undefined,
      [
        { text: t('settings.noSettings'), style: 'cancel' },
        { text: t('chat.deleteId'), style: 'destructive' },
      ],
    );
    // 1 is the position of the delete button in the list above. With any other answer the lesson
    // stays.
    if (answer !== 1) return;
    await change(`delete ${id}`, () => carryOut('DELETE /lessons/:id', { id }), {
      done: () => {
        // `true` marks the lesson as deleted, so that its upload ends without an error message.
        cancelUpload(id, true);
        show((course) => ({
          ...course,
          lessons: course.lessons.filter((lesson) => lesson.id !== id),
        }));
        reload();
      },
    });
  };
  return { move, remove };
}
