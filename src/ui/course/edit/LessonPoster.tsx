/*
 * Lets a teacher replace a lesson's picture or go back to the default one. Both actions run
 * through `change`, which does the work, loads the course again and hands it to onChanged, so the
 * new picture comes from the server's answer and not from the local file. A chosen photo is shrunk
 * and saved as a JPEG before the upload, and that temporary file is deleted afterwards.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ApiError } from '@/lib/api-error';
import { carryOut, insist } from '@/lib/carry-out';
import { tellFailedCheck } from '@/lib/checking';
import { errText } from '@/lib/error-texts';
import type { CourseRecord, LessonRecord } from '@/lib/records';
import { lessonThumbnail } from '@/lib/records/course';
import { galleryPermission } from '@/lib/share';
import { useStore } from '@/lib/store';
import { toast } from '@/lib/toast';
import { deleteFile } from '@/platform/files';
import { pickPhotos } from '@/platform/photo-picker';
import { type Picture, type PictureSize, saveAsJpeg } from '@/platform/pictures';
import { Button, Txt, useOncePerVisit } from '../../kit';
import { LessonThumbnail } from '../../message/LessonThumbnail';
import { Box } from '../manage/Box';
import { uploadLessonPoster } from '../manage/lesson-upload';
import { loadCourse } from '../progress';

const LONGEST_SIDE = 640;
const JPEG_QUALITY = 0.76;

/** A size with 640 on the longer side. Undefined for a picture that isn't larger. */
function posterSize({ width, height }: Omit<Picture, 'uri'>): PictureSize | undefined {
  // A photo of 4000 by 3000 gets the factor 0.16 and becomes 640 by 480. One of exactly 640 keeps
  // its size, and smaller ones are never enlarged.
  const longer = Math.max(width, height);
  if (longer <= LONGEST_SIDE) return undefined;
  const part = LONGEST_SIDE / longer;
  return { width: Math.round(width * part), height: Math.round(height * part) };
}

/** Returns false if the user has chosen no picture. */
async function replacePoster(lessonId: string): Promise<boolean> {
  const { granted } = await galleryPermission();
  // Thrown rather than returned as false, because `change` shows errors but passes over a false in
  // silence.
  if (!granted) throw new ApiError(403, 'poster_photo_permission');
  const [photo] = await pickPhotos(1);
  if (!photo) return false;
  // Runs for small photos too, without a new size, so what is uploaded is a JPEG in every case.
  const { uri } = await saveAsJpeg(photo.uri, JPEG_QUALITY, posterSize(photo));
  try {
    await uploadLessonPoster(lessonId, uri);
  } finally {
    // Runs after a failed upload too. A failure to delete is ignored, so that it can't hide the
    // upload's own result.
    deleteFile(uri).catch(() => undefined);
  }
  return true;
}

interface LessonPosterProps {
  chatId: string;
  lesson: LessonRecord;
  /** Gets the newest course. */
  onChanged: (course: CourseRecord) => void;
}

/** A lesson's picture, which the teacher can replace. */
export function LessonPoster({ chatId, lesson, onChanged }: LessonPosterProps) {
  const isLocked = useStore(({ chats }) => !!chats[chatId]?.locked_content);
  const begin = useOncePerVisit<'poster'>();
  const [isBusy, setIsBusy] = useState(false);
  // Both actions use the same 'poster' key and the same busy state, as they change the same
  // picture. `work` returns whether anything was changed.
  const change = (work: () => Promise<boolean>) =>
    begin('poster', async (stays) => {
      setIsBusy(true);
      try {
        // The user chose no picture: nothing is loaded or told, but the finally block still ends
        // the busy state.
        if (!(await work())) return;
        // Passed on without asking stays(), unlike the toasts.
        onChanged(await insist(() => loadCourse(chatId)));
        if (stays()) toast(t('course.poster.saved'));
      } catch (error) {
        // The toast is for a user who is still here; otherwise the error goes to tellFailedCheck.
        if (stays()) toast(errText(error), 'err');
        else tellFailedCheck(error);
      } finally {
        setIsBusy(false);
      }
    });
  const reset = async () => {
    await carryOut('DELETE /lessons/:id/poster', { id: lesson.id });
    // Nothing can be cancelled here, so the course is loaded again after each successful reset.
    return true;
  };
  // Undefined when the lesson has no picture; the box then shows just the hint and the buttons.
  const picture = lessonThumbnail(lesson);
  return (
    <Box title={t('course.poster.title')}>
      <Txt size={13} dim={2}>
        {t('course.poster.hint')}
      </Txt>
      {picture !== undefined && (
        <LessonThumbnail uri={picture} protectedContent={isLocked} style={styles.picture} />
      )}
      <View style={styles.actions}>
        <Button
          small
          kind="secondary"
          icon="image"
          title={t('course.poster.choose')}
          loading={isBusy}
          onPress={() => change(() => replacePoster(lesson.id))}
        />
        {lesson.has_custom_poster && (
          <Button
            small
            kind="ghost"
            title={t('course.poster.reset')}
            disabled={isBusy}
            onPress={() => change(reset)}
          />
        )}
      </View>
    </Box>
  );
}

const styles = StyleSheet.create({
  picture: { width: 160, aspectRatio: 16 / 9 },
  actions: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
