/*
 * Renders one lesson as a row with arrows for moving it, a body that opens its editor and a button
 * for deleting it. The row changes no lesson itself but hands the id with a step, or the lesson,
 * to the parent's callbacks. A running upload takes the place of the lesson's state below the
 * title, and the month's figures follow if there were viewers.
 */
import { memo } from 'react';
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { countLabel, labelled } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { router } from '@/lib/navigation';
import type { LessonRecord, LessonReportRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { IconButton, Press, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { isLinked, lessonState } from './lesson-state';
import { uploadText, useRunningUpload } from './running-uploads';

interface ManagedLessonProps {
  chatId: string;
  lesson: LessonRecord;
  /** Counted from 1. */
  place: number;
  isLast: boolean;
  /**
   * Missing while the report isn't ready, or if it has no entry for this lesson.
   */
  figures?: LessonReportRecord;
  isDeleting: boolean;
  /**
   * Both callbacks must stay the same function between renders, or `memo` can't skip the row. They
   * take the lesson or its id as an argument, so one function serves all rows.
   */
  onMove: (id: string, step: -1 | 1) => void;
  onDelete: (lesson: LessonRecord) => unknown;
}

/**
 * Zero minutes get a wording of their own, because there can be viewers whose time doesn't add up
 * to a minute.
 */
const watched = ({ viewers, completed, watch_minutes: minutes }: LessonReportRecord): string =>
  t('course.manage.lessonViewsLessonCompletionsWatchedId', {
    viewers: formatNumber(viewers),
    completed: formatNumber(completed),
    arg3: minutes > 0 ? countLabel(minutes, 'minute') : t('course.manage.lessThanAMinuteId'),
  });

/** A lesson in the course's management. Memoised: it doesn't render while others are moved. */
export const ManagedLesson = memo(function ManagedLesson(props: ManagedLessonProps) {
  const { chatId, lesson, place, isLast, figures, isDeleting, onMove, onDelete } = props;
  const theme = useTheme();
  const { id, title, section, video } = lesson;
  // Read here by id and not passed as a prop, so the parent needn't pass on the progress of
  // uploads.
  const upload = useRunningUpload(id);
  // For a linked lesson the video's status is ignored, as in `lessonState`, which then names the
  // source. The danger colour below also waits for a running upload to end, since the text then
  // tells its progress and not the old failure.
  const hasFailed = !isLinked(lesson) && video?.status === 'failed';
  return (
    <View style={[styles.row, { backgroundColor: theme.surface }]}>
      <View>
        <IconButton
          icon="up"
          label={labelled(t('settings.moveUpFolders'), title)}
          color={theme.ink2}
          disabled={place === 1}
          onPress={() => onMove(id, -1)}
        />
        <IconButton
          icon="down"
          label={labelled(t('settings.moveDownFolders'), title)}
          color={theme.ink2}
          disabled={isLast}
          onPress={() => onMove(id, 1)}
        />
      </View>
      <Press
        dim={false}
        onPress={() => router.push(screenOf('course/edit', id, { chat: chatId }))}
        style={styles.body}
      >
        {section !== '' && (
          <Txt size={12.5} color={theme.accent}>
            {section}
          </Txt>
        )}
        <Txt w="bold" numberOfLines={1}>
          {`${LRM}${place}. ${title}`}
        </Txt>
        <Txt size={13} dim={2} color={hasFailed && !upload ? theme.danger : undefined}>
          {upload ? uploadText(upload) : lessonState(lesson)}
        </Txt>
        {figures && figures.viewers > 0 && (
          <Txt size={12.5} dim={3}>
            {watched(figures)}
          </Txt>
        )}
      </Press>
      <IconButton
        icon="trash"
        label={labelled(t('chat.deleteId'), title)}
        color={theme.danger}
        disabled={isDeleting}
        onPress={() => onDelete(lesson)}
      />
    </View>
  );
});

/**
 * `flex: 1` with `minWidth: 0` lets the body shrink below the width of its text, so a long title
 * is cut to one line and the delete button keeps its place.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', borderRadius: radius.l, paddingEnd: 4 },
  body: {
    flex: 1,
    minWidth: 0,
    minHeight: 88,
    justifyContent: 'center',
    gap: 2,
    paddingVertical: 10,
  },
});
