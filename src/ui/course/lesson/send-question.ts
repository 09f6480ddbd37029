import { ask } from '@/lib/ask';
import type { LessonPlayRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { sendOnce } from '@/lib/store/delivery/send-once';
import { historyPage } from '@/lib/store/window/history-page';

interface Question {
  /** The second that it is about. */
  t: number;
  text: string;
  ask_bot: boolean;
}

type Lesson = LessonPlayRecord['lesson'];

async function isPosted(lesson: Lesson, { t, text }: Question, after: number): Promise<boolean> {
  const { messages } = await historyPage(lesson.chat_id);
  const myId = useStore.getState().me?.id;
  return messages.some(
    ({ seq, media, sender, text: posted }) =>
      (seq ?? 0) > after &&
      (sender.id === myId || !!sender.anon) &&
      !!media?.question &&
      media.lesson_id === lesson.id &&
      media.t === Math.floor(t) &&
      posted === text,
  );
}

/** Posts a question into the community. */
export const sendQuestion = (lesson: Lesson, question: Question): Promise<void> =>
  sendOnce({
    key: JSON.stringify([lesson.id, question.t, question.text]),
    before: useStore.getState().chats[lesson.chat_id]?.last_seq ?? 0,
    isMade: (lastSeq) => isPosted(lesson, question, lastSeq),
    send: () => ask('POST /lessons/:id/questions', { id: lesson.id, body: question }),
  });
