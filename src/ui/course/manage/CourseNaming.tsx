/*
 * Edits the course's title and description by keeping only the typed fields and laying them over a
 * course. `namingOf` does this twice: over the loaded course to fill the inputs, and over the
 * newest one to build the body for saving. An untouched field therefore follows the server.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { chatTitle } from '@/i18n/server';
import type { ChatRecord, CourseRecord } from '@/lib/records';
import { Button, Input, LabelledInput } from '../../kit';

type Naming = Pick<CourseRecord, 'title' | 'about'>;

interface CourseNamingProps {
  chat: ChatRecord;
  course: CourseRecord;
  isSaving: boolean;
  /** `namingOf` puts what was typed over the newest course. `saved` runs once the server has it. */
  onSave: (namingOf: (newest: CourseRecord) => Naming, saved: () => void) => void;
}

/** The course's title and description. Typed text stays when other changes reload the course. */
export function CourseNaming({ chat, course, isSaving, onSave }: CourseNamingProps) {
  const [typed, setTyped] = useState<Partial<Naming>>({});
  const own = chatTitle(chat);
  const namingOf = (known: CourseRecord): Naming => {
    // A title equal to the chat's counts as no name, so the field is empty and the label shows the
    // default. In a chat titled "Maths", the course title "Maths" gives '' and "Algebra" stays.
    const isNamed = known.title !== chat.title && known.title !== own;
    return { title: isNamed ? known.title : '', about: known.about, ...typed };
  };
  const { title, about } = namingOf(course);
  // Both callbacks keep `typed` as it was at the press. Each edit makes a new object, so the
  // identity check after saving clears the fields only if nothing was typed in the meantime.
  const save = () =>
    onSave(
      (newest) => {
        const naming = namingOf(newest); // another teacher may have changed the other field
        return { title: naming.title.trim(), about: naming.about.trim() };
      },
      () => setTyped((now) => (now === typed ? {} : now)),
    );
  return (
    <View style={styles.form}>
      <LabelledInput
        value={title}
        onChangeText={(text) => setTyped({ ...typed, title: text })}
        label={t('course.manage.courseNameDefaultId', { arg1: own })}
        maxLength={80}
      />
      <Input
        multiline
        value={about}
        onChangeText={(text) => setTyped({ ...typed, about: text })}
        placeholder={t('course.manage.courseDescriptionWhatWillStudentsLearnId')}
        maxLength={1500}
        style={styles.about}
      />
      <Button
        small
        title={t('course.manage.saveNameAndDescriptionId')}
        loading={isSaving}
        onPress={save}
      />
    </View>
  );
}

const styles = StyleSheet.create({
  form: { gap: 10 },
  about: { minHeight: 92, textAlignVertical: 'top' },
});
