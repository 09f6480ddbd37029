import { path } from '@/lib/api';
import { isRefusal } from '@/lib/api-error';
import { ask } from '@/lib/ask';
import type { LessonPlayRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { historyPage } from '@/lib/store/history-page';
import { sessionMap } from '@/lib/store/session-memory';

interface Question {
  /** The second that it is about. */
  t: number;
  text: string;
  ask_bot: boolean;
}

type Lesson = LessonPlayRecord['lesson'];

/** Whose answer got lost, and the last message of the community before them. */
const inDoubt = sessionMap<string, number>();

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

/** Posts a question into the community. Where the answer got lost, the next attempt first looks whether it is there. */
export async function sendQuestion(lesson: Lesson, question: Question): Promise<void> {
  const key = JSON.stringify([lesson.id, question.t, question.text]);
  const lastSeq = useStore.getState().chats[lesson.chat_id]?.last_seq ?? 0;
  const doubtful = inDoubt.get(key);
  if (doubtful === undefined || !(await isPosted(lesson, question, doubtful))) {
    try {
      await ask('POST', path`/lessons/${lesson.id}/questions`, question);
    } catch (error) {
      if (!isRefusal(error)) inDoubt.set(key, doubtful ?? lastSeq);
      throw error;
    }
  }
  inDoubt.delete(key);
}
