/*
 * Asks for a title and adds a course with it through addCourse. The parent owns whether the sheet
 * is open, while the title lives here and outlasts a closing. Once the course is added, the sheet
 * closes and empties, the team is loaded again and the chats are synced, because a support group
 * comes with the course.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { sync } from '@/lib/store';
import { toast } from '@/lib/toast';
import { Button, Input, Sheet, SheetTitle, Txt, useChange } from '../../kit';
import { addCourse } from './academy-team';

interface NewCourseSheetProps {
  academyId: string;
  open: boolean;
  onClose: () => void;
  reload: () => void;
}

const SHORTEST = 2;

/** Keeps the typed title when it is closed, until the course is created. */
export function NewCourseSheet(props: NewCourseSheetProps) {
  const { academyId, open, onClose, reload } = props;
  const [title, setTitle] = useState('');
  const [isSaving, change] = useChange();
  // Used for the length check and the preview below; addCourse gets the title as typed. A title of
  // ' A ' counts as 1 character and keeps the button disabled, and an empty one puts a general
  // word into the preview.
  const name = title.trim();
  // The two outcomes differ on purpose: inDoubt only closes the sheet, so the title is still there
  // when it opens again, while done also clears it and reloads.
  const add = () =>
    change(() => addCourse(academyId, title), {
      inDoubt: onClose,
      done: () => {
        onClose();
        setTitle('');
        toast(t('academy.manage.courseAndSupportGroupAdded'));
        reload();
        void sync(true); // brings the new group into the chat list
      },
    });
  return (
    <Sheet
      keyboardAware
      open={open}
      locked={isSaving}
      onClose={onClose}
      accessibilityLabel={t('academy.manage.newCourseId')}
      bodyStyle={styles.body}
      footer={
        <Button
          title={t('academy.manage.addId')}
          disabled={name.length < SHORTEST}
          loading={isSaving}
          onPress={() => void add()}
        />
      }
    >
      <SheetTitle>{t('academy.manage.newCourseId')}</SheetTitle>
      <Input
        autoFocus
        value={title}
        onChangeText={setTitle}
        placeholder={t('academy.manage.courseNameId')}
        maxLength={80}
      />
      <Txt size={13} dim={2}>
        {t('academy.manage.courseSupportGroup', { course: name || t('academy.manage.courseId') })}
      </Txt>
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
});
