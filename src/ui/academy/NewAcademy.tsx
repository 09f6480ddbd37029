/*
 * Keeps the fields of a new academy in one state object and submits them through createAcademy.
 * Each input merges its own field into that object, and whether the button is enabled is worked
 * out from it again on each render. Success replaces this screen with the management page of the
 * new academy. Failure shows its text above the button and leaves the fields as typed, ready for
 * another try.
 */
import { useState } from 'react';
import { StyleSheet } from 'react-native';
import { t } from '@/i18n';
import { errText } from '@/lib/error-texts';
import { router } from '@/lib/navigation';
import { screenOf } from '@/lib/screens';
import {
  Announced,
  Button,
  Caption,
  Header,
  Input,
  SafeKeyboardScrollView,
  Screen,
  Txt,
  typedHandle,
  useChange,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import { type AcademyForm, createAcademy } from './create-academy';

/**
 * All fields start as strings, so the inputs are controlled from the first render. The nickname
 * may stay empty: it is not part of the completeness check, and createAcademy skips comparing it
 * when it is blank.
 */
const EMPTY: AcademyForm = { name: '', handle: '', about: '', nickname: '' };
const SHORTEST_NAME = 2;
const SHORTEST_HANDLE = 4;

/** The form that creates an academy. Courses and instructors are added on its management page. */
export function NewAcademy() {
  const theme = useTheme();
  const [form, setForm] = useState(EMPTY);
  const [error, setError] = useState('');
  const [isCreating, change] = useChange();
  // Merges into the latest state and not into the form of this render, so two writes in a row both
  // survive. For example, write({ name: 'Ab' }) leaves handle, about and nickname as they were.
  const write = (part: Partial<AcademyForm>) => setForm((old) => ({ ...old, ...part }));
  const { name, handle, about, nickname } = form;
  // Spaces around the name don't count: ' A ' has a trimmed length of 1 and keeps the button
  // disabled, 'Ab' is enough. The handle is measured as stored, after typedHandle, so 'abc' with 3
  // characters is too short. Trimming serves only this check; the form is submitted as typed.
  const isComplete = name.trim().length >= SHORTEST_NAME && handle.length >= SHORTEST_HANDLE;

  const create = () => {
    // Removes the message of the last attempt, which would otherwise stay on screen while the new
    // one runs.
    setError('');
    void change(() => createAcademy(form), {
      // Replacing the screen, instead of pushing another, keeps the submitted form out of the way
      // back.
      done: (id, stays) =>
        router.run((bound) => bound.replace(screenOf('academy/manage', id)), stays),
      failed: (failure) => setError(errText(failure)),
    });
  };

  return (
    <Screen>
      <Header title={t('academy.newAcademyNew')} />
      <SafeKeyboardScrollView contentContainerStyle={styles.form}>
        <Txt dim={2}>{t('academy.onceYouCreateTheAcademyAddCoursesNew')}</Txt>
        <Caption>{t('academy.academyNameNew')}</Caption>
        <Input
          value={name}
          onChangeText={(text) => write({ name: text })}
          accessibilityLabel={t('academy.academyNameNew')}
          placeholder={t('academy.eGMarketingAcademyNew')}
          maxLength={60}
        />
        <Caption>{t('academy.handleForSearchAndLinksNew')}</Caption>
        <Input
          ltr
          code
          value={handle}
          onChangeText={(text) => write({ handle: typedHandle(text) })}
          accessibilityLabel={t('academy.handleForSearchAndLinksNew')}
          placeholder={t('academy.marketingAcademyNew')}
          maxLength={32}
        />
        <Caption>{t('academy.aboutNew')}</Caption>
        <Input
          multiline
          value={about}
          onChangeText={(text) => write({ about: text })}
          accessibilityLabel={t('academy.aboutNew')}
          placeholder={t('academy.whatDoYouTeachNew')}
          maxLength={300}
          style={styles.about}
        />
        <Caption>{t('academy.yourDisplayNameInGroupsNew')}</Caption>
        <Input
          value={nickname}
          onChangeText={(text) => write({ nickname: text })}
          accessibilityLabel={t('academy.yourDisplayNameInGroupsNew')}
          placeholder={t('academy.eGCoachNameNew')}
          maxLength={30}
        />
        <Announced color={theme.danger}>{error}</Announced>
        <Button
          title={t('academy.createAcademyNew')}
          disabled={!isComplete}
          loading={isCreating}
          onPress={create}
          style={styles.create}
        />
      </SafeKeyboardScrollView>
    </Screen>
  );
}

const styles = StyleSheet.create({
  form: { gap: 10, paddingHorizontal: 16, paddingTop: 16 },
  about: { minHeight: 92, textAlignVertical: 'top' },
  create: { marginTop: 10 },
});
