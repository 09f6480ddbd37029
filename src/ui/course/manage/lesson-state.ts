import { t } from '@/i18n';
import { duration, labelled } from '@/i18n/format';
import type { LessonRecord, LessonVideoRecord } from '@/lib/records';
import { gbText } from './qualities';

/** It isn't played from an upload. */
export const isLinked = ({ source }: LessonRecord): boolean => !!source && source !== 'upload';

/** It is played from a link that a manager can change. */
export const hasOwnLink = (lesson: LessonRecord): boolean =>
  isLinked(lesson) && lesson.source !== 'integration';

/** Where a linked lesson is played from. */
function sourceName({ source }: LessonRecord): string {
  if (source === 'integration') return t('course.links.academyTitle');
  if (source === 'youtube') return t('course.links.youtube');
  return t(source === 'vimeo' ? 'course.links.vimeo' : 'course.links.external');
}

/** Of a video that can be watched. Where the server doesn't tell how long it is, nothing more is said. */
export const readyText = ({ duration: length, size }: LessonVideoRecord): string =>
  length === 0
    ? t('course.readyId')
    : t('course.manage.readyId', { arg1: duration(length), arg2: gbText(size) });

/** What a manager reads below a lesson's title. */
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
