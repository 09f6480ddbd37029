import { create } from 'zustand';
import { ask } from '@/lib/ask';
import type { CourseRecord, LessonProgressRecord } from '@/lib/records';
import { completeCourse } from '@/lib/records/complete';
import { atSignOut } from '@/lib/store/session/session-memory';
import { untilAnswered } from '@/lib/until-answered';

interface Told extends LessonProgressRecord {
  /** The server has confirmed it: a course requested from now on includes it. */
  isKept: boolean;
}

/** Progress that was reported to the server and isn't in a loaded course yet, by lesson. */
export const useTold = create<Readonly<Record<string, Told>>>(() => ({}));
atSignOut(() => useTold.setState({}, true));

const forget = (lessonId: string) =>
  useTold.setState(({ [lessonId]: _, ...others }) => others, true);

interface Watched extends LessonProgressRecord {
  /** Seconds since the last report. */
  watched: number;
}

/**
 * Reports the progress of a lesson; the course shows it at once. A lesson's latest report is
 * retried until it arrives. The watched seconds are sent only once, since the server adds them up.
 */
export async function reportProgress(lessonId: string, report: Watched): Promise<void> {
  const { pos, duration, watched } = report;
  const before = useTold.getState()[lessonId];
  const done = report.done || (!!before?.done && !before.isKept);
  const told: Told = { pos, duration, done, isKept: false };
  useTold.setState({ [lessonId]: told });
  const isLatest = () => useTold.getState()[lessonId] === told;
  let seconds = watched;
  const telling = untilAnswered(async () => {
    if (!isLatest()) return;
    const body = { pos, duration, watched: seconds, done };
    seconds = 0;
    await ask('PUT /lessons/:id/progress', { id: lessonId, body });
  });
  const isTaken = await telling.then(
    () => true,
    () => false,
  );
  if (!isLatest()) return;
  if (isTaken) useTold.setState({ [lessonId]: { ...told, isKept: true } });
  else forget(lessonId);
}

export async function loadCourse(chatId: string): Promise<CourseRecord> {
  const before = useTold.getState();
  const { course } = await ask('GET /chats/:id/course', { id: chatId });
  for (const [id, told] of Object.entries(before))
    if (told.isKept && useTold.getState()[id] === told) forget(id);
  return completeCourse(course);
}

/** The course with the newest progress. A lesson that was watched to its end stays done. */
export const withTold = (
  course: CourseRecord,
  told: Readonly<Record<string, LessonProgressRecord>>,
): CourseRecord => ({
  ...course,
  lessons: course.lessons.map((lesson) => {
    const mine = told[lesson.id];
    if (!mine) return lesson;
    const { pos, duration } = mine;
    return { ...lesson, progress: { pos, duration, done: mine.done || !!lesson.progress?.done } };
  }),
});
