/*
 * Lays out the management of a course: visibility, name, the month's figures, the lessons and the
 * external group. Changes from `save`, from `useLessonList` and after uploads share one queue, and
 * their keys in `changing` drive the loading and disabled states of the controls. A saved change
 * is first merged into the shown course, then the course and the report are loaded again.
 * `Integration` saves by itself and only calls `reload`.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ask } from '@/lib/ask';
import { insist } from '@/lib/carry-out';
import { router } from '@/lib/navigation';
import type { ChatRecord, CourseRecord, CourseReportRecord } from '@/lib/records';
import { screenOf } from '@/lib/screens';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import {
  Button,
  GrowIn,
  type Load,
  ResponsiveRow,
  Row,
  RowCard,
  SafeKeyboardScrollView,
  Switch,
  Txt,
  useChanges,
  useIsPainted,
} from '../../kit';
import { loadCourse } from '../progress';
import { CourseNaming } from './CourseNaming';
import { Integration } from './Integration';
import { ManagedLesson } from './ManagedLesson';
import { MonthReport } from './MonthReport';
import { useAfterUploads } from './running-uploads';
import { useConversionWatch } from './use-conversion-watch';
import { useLessonList } from './use-lesson-list';

interface CourseToolsProps {
  chat: ChatRecord;
  /**
   * The ready value of `load`, passed separately so that the code here needn't handle the loading
   * state. `load` is still needed for `show` and `reload`.
   */
  course: CourseRecord;
  load: Load<CourseRecord>;
  report: Load<CourseReportRecord>;
}

/** The lessons that are rendered at once. The others follow when the screen is visible. */
const IN_SIGHT = 8;

/** Sends all changes in turn, so that each load returns the result of all earlier ones. */
export function CourseTools({ chat, course, load, report }: CourseToolsProps) {
  const { id } = chat;
  const [changing, change] = useChanges('in turn');
  const { show, reload: reloadCourse } = load;
  const { reload: reloadReport } = report;
  // The report is loaded along with the course because its figures are joined to the lessons by id
  // below.
  const reload = () => {
    reloadCourse();
    reloadReport();
  };
  const { move, remove } = useLessonList(id, { show, reload, change });
  // The empty change only takes a place in the queue. Its `done` loads the course after the
  // changes ahead of it, so a finished upload doesn't bring back a state from before them.
  useAfterUploads(() => void change('upload', async () => undefined, { done: reloadCourse }));
  // During a change the watch gets an empty list and so has no converting lesson to follow.
  // Otherwise a load for a conversion could return a course from before the change and show it.
  useConversionWatch(changing.size > 0 ? [] : course.lessons, load);
  const isPainted = useIsPainted();

  // `key` names the change in `changing`, `bodyNow` builds the fields to send, and `saved` runs
  // once the server has them. The body is partial, so fields that it leaves out aren't sent.
  const save = (
    key: string,
    bodyNow: () => Promise<Partial<CourseRecord>>,
    { notice, saved }: { notice: string; saved?: () => void },
  ) =>
    void change(
      key,
      async () => {
        // `bodyNow` is called inside the function given to `insist`, so each attempt builds its
        // body afresh. For the naming, that means loading the newest course again instead of
        // resending a body that may be outdated.
        const body = await insist(async () => {
          const now = await bodyNow();
          await ask('PUT /chats/:id/course', { id, body: now });
          return now;
        });
        await sync(true); // the chat list and the community's page show the course too
        return body;
      },
      {
        // `show` comes before `saved`, so that the naming form drops its typed text only when the
        // shown course has the new one, without waiting for the reload. Only the notice depends on
        // `stays()`; the data is brought up to date in any case.
        done: (body, stays) => {
          show((shown) => ({ ...shown, ...body }));
          saved?.();
          reload();
          if (stays()) toast(notice);
        },
      },
    );
  // The body is just the new value, which doesn't depend on the rest of the course, so nothing is
  // loaded first as it is for the naming.
  const turn = (enabled: boolean) => {
    const notice = enabled
      ? t('course.manage.courseVisibleToMembers')
      : t('course.manage.courseHiddenFromMembersId');
    save('enabled', async () => ({ enabled }), { notice });
  };

  const { lessons, open_questions: questions } = course;
  // Null unless the report is ready. The page works without it: `GrowIn` stays closed and the
  // lessons get no figures.
  const figures = report.loaded.kind === 'ready' ? report.loaded.value : null;
  // `isLast` below compares with the full list, not with the part rendered first. With 20 lessons,
  // the eighth can be moved down even while the other 12 aren't rendered yet.
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.page}>
      <View style={styles.wide}>
        <RowCard>
          <Row
            icon="grad"
            title={t('course.manage.courseIsVisibleToMembersId')}
            sub={t('course.manage.communityMembersSeeOnlyLessonsThatAreId')}
            right={
              <Switch
                value={course.enabled}
                disabled={changing.has('enabled')}
                onValueChange={turn}
              />
            }
          />
        </RowCard>
      </View>
      <CourseNaming
        chat={chat}
        course={course}
        isSaving={changing.has('naming')}
        onSave={(namingOf, saved) =>
          save('naming', async () => namingOf(await loadCourse(id)), {
            notice: t('admin.savedMoney'),
            saved,
          })
        }
      />
      <GrowIn isOpen={figures !== null}>{figures && <MonthReport report={figures} />}</GrowIn>
      <ResponsiveRow>
        <Button
          title={t('course.edit.newLessonLid')}
          onPress={() => router.push(screenOf('course/edit', 'new', { chat: id }))}
          style={styles.half}
        />
        <Button
          kind="secondary"
          title={t('course.links.add')}
          onPress={() => router.push(screenOf('course/links', id))}
          style={styles.half}
        />
      </ResponsiveRow>
      <Button
        kind="secondary"
        icon="question"
        title={
          questions > 0
            ? t('course.manage.studentQuestionsId', { open_questions: questions })
            : t('course.manage.studentQuestions')
        }
        onPress={() => router.push(screenOf('course/questions', id))}
      />
      {lessons.length === 0 && (
        <Txt dim={2} center style={styles.none}>
          {t('course.manage.noLessonsYetAddTheFirstLessonId')}
        </Txt>
      )}
      {(isPainted ? lessons : lessons.slice(0, IN_SIGHT)).map((lesson, index) => (
        <ManagedLesson
          key={lesson.id}
          chatId={id}
          lesson={lesson}
          place={index + 1}
          isLast={index === lessons.length - 1}
          figures={figures?.lessons?.find((one) => one.id === lesson.id)}
          isDeleting={changing.has(`delete ${lesson.id}`)}
          onMove={move}
          onDelete={remove}
        />
      ))}
      {lessons.length > 0 && (
        <Button
          kind="secondary"
          title={t('course.manage.viewCourseAsAStudentId')}
          onPress={() => router.push(screenOf('course', id))}
        />
      )}
      <Integration chatId={id} reload={reload} />
    </SafeKeyboardScrollView>
  );
}

/**
 * In a row, `half` starts from each button's own width and shares out the space left over equally,
 * so a longer title gets a wider button.
 */
const styles = StyleSheet.create({
  page: { gap: 12, paddingHorizontal: 16, paddingTop: 4 },
  /** The card has margins of its own. */
  wide: { marginHorizontal: -12 },
  half: { flexGrow: 1, flexShrink: 1, flexBasis: 'auto' },
  none: { paddingVertical: 20 },
});
