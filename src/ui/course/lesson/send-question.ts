import { once } from '@/lib/doubt';
import { findPosted, isOwn } from '@/lib/posted';
import type { LessonPlayRecord } from '@/lib/records';
import { editMessage } from '@/lib/store';
import { historyPage } from '@/lib/store/window/history-page';

interface Question {
  /** The second that the question is about. */
  t: number;
  text: string;
  ask_bot: boolean;
}

type Lesson = LessonPlayRecord['lesson'];

/** Posts a question in the community. `form` identifies it while it is being edited. */
export const sendQuestion = (lesson: Lesson, question: Question, form: number) =>
  once(
    'POST /lessons/:id/questions',
    { id: lesson.id, body: question },
    {
      about: `question ${form} on ${lesson.id}`,
      corrects: true,
      duplicates: true,
      before: async () => (await historyPage(lesson.chat_id)).messages.at(-1)?.seq ?? 0,
      made: async (before) => {
        const posted = await findPosted(
          lesson.chat_id,
          before,
          (one) =>
            isOwn(one) &&
            !!one.media?.question &&
            one.media.lesson_id === lesson.id &&
            one.media.t === Math.floor(question.t),
        );
        if (posted && posted.text !== question.text)
          await editMessage(lesson.chat_id, posted, question.text); // edited after the first try
        return posted;
      },
    },
  );
