import { once } from '@/lib/doubt';
import type { LessonPlayRecord } from '@/lib/records';
import { editMessage, useStore } from '@/lib/store';
import { historyPage } from '@/lib/store/window/history-page';

interface Question {
  /** The second that it is about. */
  t: number;
  text: string;
  ask_bot: boolean;
}

type Lesson = LessonPlayRecord['lesson'];

const newest = async ({ chat_id }: Lesson) => (await historyPage(chat_id)).messages;

/** Posts a question into the community. `form` is the same for as long as it is being written. */
export const sendQuestion = (lesson: Lesson, question: Question, form: number) =>
  once(
    'POST /lessons/:id/questions',
    { id: lesson.id, body: question },
    {
      about: `question ${form} on ${lesson.id}`,
      corrects: true,
      twice: true,
      before: async () => Math.max(0, ...(await newest(lesson)).map(({ seq }) => seq ?? 0)),
      made: async (before) => {
        const myId = useStore.getState().me?.id;
        const posted = (await newest(lesson)).find(
          ({ seq, media, sender }) =>
            (seq ?? 0) > before &&
            (sender.id === myId || !!sender.anon) &&
            !!media?.question &&
            media.lesson_id === lesson.id &&
            media.t === Math.floor(question.t),
        );
        if (posted && posted.text !== question.text)
          await editMessage(lesson.chat_id, posted, question.text); // it was corrected since
        return posted ?? null;
      },
    },
  );
