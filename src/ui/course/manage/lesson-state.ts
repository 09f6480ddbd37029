import { t } from '@/i18n';
import { duration, labelled } from '@/i18n/format';
import type { LessonRecord, LessonVideoRecord } from '@/lib/records';
import { gbText } from './qualities';

/** Whether the lesson is played from a link, not from an upload. */
export const isLinked = ({ source }: LessonRecord): boolean => !!source && source !== 'upload';

/** Whether the lesson is played from a link that a manager can edit. */
export const hasOwnLink = (lesson: LessonRecord): boolean =>
  isLinked(lesson) && lesson.source !== 'integration';

/** The site from which a linked lesson is played. */
function sourceName({ source }: LessonRecord): string {
  if (source === 'integration') return t('course.links.academyTitle');
  if (source === 'youtube') return t('course.links.youtube');
  return t(source === 'vimeo' ? 'course.links.vimeo' : 'course.links.external');
}

/** The text for a video that can be watched, without length and size if those are unknown. */
export const readyText = ({ duration: length, size }: LessonVideoRecord): string =>
  length === 0
    ? t('course.readyId')
    : t('course.manage.readyId', { arg1: duration(length), arg2: gbText(size) });

/** The text below a lesson's title in the management. */
export function lessonState(lesson: LessonRecord): string {
  if (isLinked(lesson)) return sourceName(lesson);
  const { video } = lesson;
  if (!video) return t('course.noVideoId');
  switch (video.status) {
    case 'ready':
      return readyText(video);
    case 'failed': {
      const failed = t('course.manage.conversionFailedId', { arg1: '' });
      return video.error ? labelled(failed, video.error) : failed;
    }
    case 'uploading':
      return t('course.edit.uploadIncompleteLid');
    default:
      return t('course.manage.convertingId', { progress: video.progress });
  }
}
