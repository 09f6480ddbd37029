/*
 * Creates or edits one lesson of a community's course on a single page. EditLesson decides which
 * lesson is meant, and Editor loads the course, finds the lesson in it and gives it to the parts
 * for details, picture and video. Creating hands the new id up through onMade, and the page then
 * goes on as an edit of that lesson. Because the loaded course may lag behind, a lesson made here
 * is shown even while the course lacks it.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { CommunityPage } from '../../common/CommunityPage';
import {
  Empty,
  SafeKeyboardScrollView,
  ScreenAwaited,
  useFailureNotice,
  useLoad,
  type Visit,
} from '../../kit';
import { isLinked } from '../manage/lesson-state';
import { sectionsOf } from '../manage/sections';
import { isConverting, useConversionWatch } from '../manage/use-conversion-watch';
import { loadCourse } from '../progress';
import { LessonDetails } from './LessonDetails';
import { LessonPoster } from './LessonPoster';
import { LessonVideo } from './LessonVideo';
import { SourceNote } from './SourceNote';
import { useDetails } from './use-details';

interface EditLessonProps {
  chatId: string;
  /** "new" creates a lesson. */
  lid: string;
}

/** Creates or edits a lesson. The first save creates a new one, and then it is edited here. */
export function EditLesson({ chatId, lid }: EditLessonProps) {
  // Stays '' for a lesson that existed before. For "new" it starts equal to lessonId, as both are
  // '', and after the first save both are the new id, so isMadeHere holds throughout.
  const [madeId, setMadeId] = useState('');
  const lessonId = lid === 'new' ? madeId : lid;
  const title = lessonId === '' ? 'course.edit.newLessonLid' : 'course.edit.editLessonLid';
  // The key is the chat, not the lesson: a key with the lesson's id would rebuild the editor at
  // the first save and lose its state.
  return (
    <CommunityPage id={chatId} title={t(title)}>
      {() => (
        <Editor
          key={chatId}
          chatId={chatId}
          lessonId={lessonId}
          isMadeHere={lessonId === madeId}
          onMade={(id, stays) => {
            // Comes before the change of the route. If the route had the new id first, isMadeHere
            // could be false for a moment, and the editor would show that the lesson wasn't found.
            setMadeId(id);
            router.run((bound) => bound.setParams({ lid: id }), stays);
          }}
        />
      )}
    </CommunityPage>
  );
}

interface EditorProps {
  chatId: string;
  /** '' before the first save. */
  lessonId: string;
  /** The lesson was just created, so the loaded course may not have it yet. */
  isMadeHere: boolean;
  /**
   * Called with the id that the first save brought.
   */
  onMade: (id: string, stays: Visit) => void;
}

function Editor({ chatId, lessonId, isMadeHere, onMade }: EditorProps) {
  const load = useLoad(chatId, () => loadCourse(chatId));
  const { loaded, reload } = load;
  // Null while loading and after a failure, so `lesson` is then undefined as well.
  const course = loaded.kind === 'ready' ? loaded.value : null;
  const lesson = course?.lessons.find(({ id }) => id === lessonId);
  useConversionWatch(lesson ? [lesson] : [], load);
  // While it converts, the course is loaded again anyway, so a failure isn't shown.
  useFailureNotice(lesson && isConverting(lesson) ? { kind: 'loading' } : loaded);
  const details = useDetails({ chatId, lessonId, lesson, onMade, reload });

  // Checked before the lesson is looked at, so someone who can't manage the course isn't told
  // whether it exists.
  if (course && !course.can_manage) return <Empty icon="lock" title={t('api.admin_only')} />;
  // With the course loaded, a missing lesson is an error; without it, the page waits. A lesson
  // made here passes by both and can be edited before the course arrives.
  if (!lesson && !isMadeHere) {
    return course ? (
      <Empty icon="alert" title={errText(new ApiError(404, 'lesson_not_found'))} />
    ) : (
      <ScreenAwaited loaded={loaded} retry={reload} />
    );
  }
  // The picture needs a lesson that is in the course. The video part doesn't: it gets `save`, and
  // appears for a new lesson too, but gives way to the source note for a linked one.
  return (
    <SafeKeyboardScrollView contentContainerStyle={styles.page}>
      <LessonDetails
        details={details}
        isNew={lessonId === ''}
        sections={course && sectionsOf(course)}
      />
      {lesson && <LessonPoster chatId={chatId} lesson={lesson} onChanged={load.show} />}
      {lesson && isLinked(lesson) && <SourceNote lesson={lesson} />}
      {!(lesson && isLinked(lesson)) && (
        <LessonVideo
          chatId={chatId}
          lessonId={lessonId}
          title={details.shown.title.trim()}
          lesson={lesson}
          save={details.save}
          reload={reload}
        />
      )}
    </SafeKeyboardScrollView>
  );
}

const styles = StyleSheet.create({
  page: { gap: 16, paddingHorizontal: 16, paddingTop: 16 },
});
