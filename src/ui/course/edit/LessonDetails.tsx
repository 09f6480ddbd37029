/*
 * Draws the form for a lesson's details. All state is in the DetailsForm it is given: values come
 * from `shown`, edits go to `write` one field at a time, and the button calls `save`.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Button, Input } from '../../kit';
import { SectionField } from '../manage/SectionField';
import type { DetailsForm } from './use-details';

interface LessonDetailsProps {
  details: DetailsForm;
  /**
   * Changes the button's title and nothing else here.
   */
  isNew: boolean;
  /** The course's sections. */
  sections: readonly string[] | null;
}

/** The fields for a lesson's title, section and description. */
export function LessonDetails({ details, isNew, sections }: LessonDetailsProps) {
  // The input for the link is there only with hasLink. Each write names just the edited field, so
  // it has to be merged with the other fields by `write`, not replace them.
  const { shown, write, hasLink, isSaving, save } = details;
  return (
    <View style={styles.form}>
      <Input
        value={shown.title}
        onChangeText={(title) => write({ title })}
        placeholder={t('course.edit.lessonTitleLid')}
        maxLength={120}
      />
      <SectionField
        value={shown.section}
        onChange={(section) => write({ section })}
        known={sections}
      />
      <Input
        multiline
        value={shown.about}
        onChangeText={(about) => write({ about })}
        placeholder={t('course.edit.lessonDescriptionWhatWillStudentsLearnLid')}
        maxLength={3000}
        style={styles.about}
      />
      {hasLink && (
        <Input
          ltr
          code
          keyboardType="url"
          value={shown.source_url}
          onChangeText={(link) => write({ source_url: link })}
          placeholder={t('course.links.url')}
        />
      )}
      <Button
        title={t(isNew ? 'course.edit.saveLessonLid' : 'course.edit.saveDetailsLid')}
        loading={isSaving}
        onPress={() => void save()}
      />
    </View>
  );
}

/**
 * The description starts at the top of its box, as Android would otherwise centre the text
 * vertically.
 */
const styles = StyleSheet.create({
  form: { gap: 12 },
  about: { minHeight: 120, textAlignVertical: 'top' },
});
