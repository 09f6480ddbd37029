/*
 * Sums up the user's progress in a course above its lessons. The figures come from courseProgress,
 * and pressing the main button hands the next lesson to onWatch, which decides what to do with it.
 * Those who manage the course also get a link to its waiting questions.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { inOnePiece } from '@/i18n/format';
import { router } from '@/lib/navigation';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { Button, Icon, Press, Txt } from '../kit';
import { radius, useTheme } from '../kit/look/theme';
import { courseProgress, waitingQuestions } from './outline';

interface CourseSummaryProps {
  /**
   * The community's id, needed for the link to the questions.
   */
  chatId: string;
  course: CourseRecord;
  /**
   * May get a lesson that can't be played yet; the caller handles that.
   */
  onWatch: (lesson: LessonRecord) => void;
}

/** The user's progress, and the button to start or continue. */
export function CourseSummary({ chatId, course, onWatch }: CourseSummaryProps) {
  const theme = useTheme();
  const { about, can_manage, open_questions: waiting, lessons } = course;
  // Without a next lesson the button gives way to the text that all is finished, but only if `of`
  // is above 0: a course with nothing available would otherwise be called finished.
  const { done, of, percent, next } = courseProgress(lessons);
  // Doubles as the progress bar's spoken label, so both say the same.
  const count = t('course.ofId', { doneReady: done, length: of });
  // Depends on finished lessons alone: with done at 0 the button says start, and from 1 on it says
  // continue.
  const way = done > 0 ? 'course.continueWithId' : 'course.startId';
  // Conditions such as waiting > 0 are written out because they give false. A bare number 0 would
  // be rendered, and React Native doesn't allow text directly in a View.
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      {about !== '' && (
        <Txt dim={2} textFlow="content">
          {about}
        </Txt>
      )}
      <View style={styles.progress}>
        <View
          role="progressbar"
          aria-label={count}
          aria-valuenow={percent}
          style={[styles.bar, { backgroundColor: theme.surface2 }]}
        >
          <View style={[styles.done, { width: `${percent}%`, backgroundColor: theme.accent }]} />
        </View>
        <Txt size={13} dim={2}>
          {count}
        </Txt>
      </View>
      {next ? (
        <Button
          icon="play"
          title={t(way, { title: inOnePiece(next.title) })}
          onPress={() => onWatch(next)}
        />
      ) : (
        of > 0 && <Txt w="bold">{t('course.youFinishedAllAvailableLessonsId')}</Txt>
      )}
      {can_manage && waiting > 0 && (
        <Press
          accessibilityRole="link"
          onPress={() => router.push(screenOf('course/questions', chatId))}
          style={[styles.questions, { backgroundColor: theme.accentSoft }]}
        >
          <Icon name="question" size={20} color={theme.accent} />
          <Txt w="bold" size={14} color={theme.accent} style={styles.waiting}>
            {waitingQuestions(waiting)}
          </Txt>
          <Icon name="next" size={18} color={theme.accent} />
        </Press>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  card: { marginHorizontal: 12, borderRadius: radius.l, padding: 14, gap: 12 },
  progress: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  bar: { flex: 1, height: 8, borderRadius: 4, overflow: 'hidden' },
  done: { height: 8, borderRadius: 4 },
  questions: {
    minHeight: 44,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 10,
    paddingHorizontal: 12,
    paddingVertical: 8,
    borderRadius: radius.m,
  },
  waiting: { flex: 1 },
});
