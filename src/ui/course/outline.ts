import { t } from '@/i18n';
import type { LessonRecord } from '@/lib/records';
import { isPlayable } from '@/lib/records/course';

export interface LessonGroup {
  section: string;
  lessons: LessonRecord[];
}

/** Groups adjacent lessons of the same section. A section that occurs again gets a second group. */
export function groupLessons(lessons: readonly LessonRecord[]): LessonGroup[] {
  const groups: LessonGroup[] = [];
  for (const lesson of lessons) {
    const last = groups.at(-1);
    if (last?.section === lesson.section) last.lessons.push(lesson);
    else groups.push({ section: lesson.section, lessons: [lesson] });
  }
  return groups;
}

export interface CourseProgress {
  done: number;
  /** The number of lessons that can be watched. */
  of: number;
  /** In whole percent. */
  percent: number;
  next?: LessonRecord;
}

export function courseProgress(lessons: readonly LessonRecord[]): CourseProgress {
  const playable = lessons.filter(isPlayable);
  const left = playable.filter(({ progress }) => !progress?.done);
  const done = playable.length - left.length;
  const percent = playable.length === 0 ? 0 : Math.round((done / playable.length) * 100);
  return { done, of: playable.length, percent, next: left[0] };
}

/** The line below a lesson's title. */
export function lessonStatus(lesson: LessonRecord): string {
  if (lesson.progress?.done) return t('course.watchedId');
  if (isPlayable(lesson)) return lesson.about || t('course.readyId');
  if (!lesson.video) return t('course.noVideoId');
  return lesson.video.status === 'failed'
    ? t('course.videoConversionFailedId')
    : t('course.processingId', { progress: lesson.video.progress });
}

/** "{n} student questions are waiting for your reply". */
export function waitingQuestions(count: number): string {
  if (count === 1) return t('course.1StudentQuestionIsWaitingForYourId');
  if (count === 2) return t('course.2StudentQuestionsAreWaitingForYourId');
  return t(
    count <= 10
      ? 'course.studentQuestionsAreWaitingForYourReplyId'
      : 'course.studentQuestionsAreWaitingForYourReply',
    { open_questions: count },
  );
}

/** A lesson's moment that the user wants to share, as typed so far. */
export interface Moment {
  lesson: LessonRecord;
  minutes: string;
  seconds: string;
  text: string;
}

export const startOf = (lesson: LessonRecord): Moment => ({
  lesson,
  minutes: '0',
  seconds: '00',
  text: '',
});

/** The typed moment in seconds. */
export const typedMoment = ({ minutes, seconds }: Pick<Moment, 'minutes' | 'seconds'>): number =>
  Number(minutes) * 60 + Math.min(59, Number(seconds));
