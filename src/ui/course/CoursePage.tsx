/*
 * Shows a community's course as one list of section headings and lessons, either for watching or
 * for picking a lesson to share. CoursePage loads the course, lays the told progress over it and
 * chooses between waiting, an empty notice and the list. In Lessons, a press either goes to watch,
 * or opens MomentSheet with a Moment that lives in state here. Sending that moment posts it to the
 * community, closes the sheet and leaves the page.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import { router } from '@/lib/navigation';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { isPlayable } from '@/lib/records/course';
import { screenOf } from '@/lib/screens';
import { sendLessonRef, useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import {
  Button,
  Empty,
  goBack,
  Header,
  Hint,
  IconButton,
  LongList,
  RowGuard,
  Screen,
  ScreenAwaited,
  TextColumn,
  Txt,
  useLoad,
  useScreenBottomPadding,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { CourseSummary } from './CourseSummary';
import { LessonRow } from './LessonRow';
import { MomentSheet } from './MomentSheet';
import { groupLessons, type Moment, startOf, typedMoment } from './outline';
import { loadCourse, useTold, withTold } from './progress';

interface CoursePageProps {
  /** The community's id. */
  id: string;
  /** The user chooses a lesson to share in the community, and watches none. */
  isPicking: boolean;
}

/**
 * Used by the header's button and by the empty notice. Both appear only for someone who may manage
 * the course.
 */
const manage = (id: string) => router.push(screenOf('course/manage', id));

/** A community's course, with its lessons. */
export function CoursePage({ id, isPicking }: CoursePageProps) {
  const theme = useTheme();
  // Missing when the store doesn't have the chat; the header then gets no community name.
  const community = useStore(({ chats }) => chats[id] && chatTitle(chats[id]));
  const told = useTold();
  const { loaded, reload } = useLoad(id, () => loadCourse(id));
  // Merged on each render rather than stored, so newly told progress shows without loading the
  // course again. Null stands for a course that isn't ready.
  const course = loaded.kind === 'ready' ? withTold(loaded.value, told) : null;
  // The general title covers the time before loading ends as well as a course whose title is
  // empty.
  const title = course?.title || t('academy.manage.courseId');
  const mayManage = !!course?.can_manage;
  return (
    <Screen>
      <Header
        title={isPicking ? t('course.chooseALessonId') : title}
        subtitle={community}
        right={
          mayManage &&
          !isPicking && (
            <IconButton
              icon="settings"
              label={t('course.manageCourseId')}
              color={theme.barInk}
              onPress={() => manage(id)}
            />
          )
        }
      />
      {!course ? (
        <ScreenAwaited loaded={loaded} retry={reload} />
      ) : course.lessons.length > 0 ? (
        <Lessons id={id} course={course} isPicking={isPicking} />
      ) : (
        <Empty
          icon="grad"
          title={t('course.noLessonsReadyYetId')}
          sub={t(
            course.can_manage
              ? 'course.addLessonsAndUploadTheirVideosFromId'
              : 'course.theFirstLessonWillAppearHereOnceId',
          )}
          action={
            mayManage ? (
              <Button title={t('course.manageCourseId')} onPress={() => manage(id)} />
            ) : null
          }
        />
      )}
    </Screen>
  );
}

/**
 * Opens a playable lesson. Otherwise a toast tells whether its video is still being processed or
 * there is none. The rows and the summary's button share this, so neither has to check first.
 */
const watch = (lesson: LessonRecord) => {
  if (isPlayable(lesson)) router.push(screenOf('course/lesson', lesson.id));
  else
    toast(
      t(lesson.video ? 'course.videoProcessing' : 'course.thisLessonDoesntHaveAVideoYetId'),
      'err',
    );
};

/**
 * The height of a lesson's row with its picture as the tallest part: 54 for the picture, 10 of
 * padding above and below it, and 8 beneath the row make 82. Change it together with the styles in
 * LessonRow.
 */
const USUAL_ROW = 82;

/**
 * The list's data doesn't change when isPicking does, so isPicking is also given as extraData to
 * have the rows drawn again.
 */
function Lessons({ id, course, isPicking }: CoursePageProps & { course: CourseRecord }) {
  const paddingBottom = useScreenBottomPadding();
  const isLocked = useStore(({ chats }) => !!chats[id]?.locked_content);
  // Null keeps the sheet closed. Pressing a row while picking fills it with startOf(lesson), and
  // the sheet replaces it on each edit.
  const [moment, setMoment] = useState<Moment | null>(null);
  // Gets the moment from the sheet as typed: the time goes through typedMoment and the text is
  // trimmed here, not during typing.
  const send = (chosen: Moment) => {
    const { lesson, text } = chosen;
    sendLessonRef(id, lesson.id, lesson.title, typedMoment(chosen), text.trim());
    setMoment(null);
    goBack();
  };
  // Flattens the groups into one list, each heading before its lessons: groups of 2 and 1 lessons
  // give 5 rows. Headings are keyed by the group's position, so equal or empty section titles
  // can't clash. An empty title is drawn as a plain gap.
  const rows = groupLessons(course.lessons).flatMap(({ section, lessons }, group) => [
    { key: `section ${group}`, section },
    ...lessons.map((lesson) => ({ key: lesson.id, lesson })),
  ]);
  return (
    <>
      <LongList
        data={rows}
        extraData={isPicking}
        keyExtractor={({ key }) => key}
        renderItem={({ item }) =>
          'lesson' in item ? (
            <RowGuard of={item.lesson}>
              <LessonRow
                lesson={item.lesson}
                protectedContent={isLocked}
                isPicking={isPicking}
                onPress={() => (isPicking ? setMoment(startOf(item.lesson)) : watch(item.lesson))}
              />
            </RowGuard>
          ) : (
            <TextColumn>
              {item.section === '' ? (
                <View style={styles.gap} />
              ) : (
                <Txt w="bold" size={14} dim={2} accessibilityRole="header" style={styles.section}>
                  {item.section}
                </Txt>
              )}
            </TextColumn>
          )
        }
        estimatedItemSize={USUAL_ROW}
        ListHeaderComponent={
          <TextColumn>
            {isPicking ? (
              <Hint>{t('course.chooseALessonAndTimestampAButtonId')}</Hint>
            ) : (
              <CourseSummary chatId={id} course={course} onWatch={watch} />
            )}
          </TextColumn>
        }
        contentContainerStyle={{ paddingTop: 12, paddingBottom }}
        style={styles.list}
      />
      <MomentSheet moment={moment} onChange={setMoment} onSend={send} />
    </>
  );
}

const styles = StyleSheet.create({
  list: { flex: 1 },
  gap: { height: 12 },
  section: { paddingHorizontal: 16, paddingTop: 18, paddingBottom: 8 },
});
