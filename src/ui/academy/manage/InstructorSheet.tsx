/*
 * Edits one instructor, new or existing, in a sheet that the parent opens by passing a draft. The
 * values are copied into local state on arrival, so edits touch nothing outside until they are
 * saved. Whether the draft has an id decides the mode: without one the email input is shown and
 * saving adds a person, with one the email is hidden and a remove button appears. Saving and
 * removing end alike, by closing the sheet, showing a notice and reloading the team.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { AcademyCourseRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, Chip, LabelledInput, Sheet, SheetTitle, Txt, useChange } from '../../kit';
import { type CoachDraft, newCoach, removeCoach, saveCoach } from './academy-team';

interface InstructorSheetProps {
  academyId: string;
  /** The values that the sheet starts with, a new object each time. Null closes the sheet. */
  coach: CoachDraft | null;
  courses: AcademyCourseRecord[];
  onClose: () => void;
  reload: () => void;
}

/**
 * Applies to the nickname after trimming, so ' A ' is too short.
 */
const SHORTEST = 2;

export function InstructorSheet(props: InstructorSheetProps) {
  const { academyId, coach, courses, onClose, reload } = props;
  const [opened, setOpened] = useState(newCoach); // keeps the content while the sheet closes
  // The copy being edited. The value in opened stays as it was received, which lets the title and
  // the removal notice keep the original name while the input changes.
  const [draft, setDraft] = useState(opened);
  // Setting state during render makes React render again at once, before the old draft can appear.
  // The comparison is by identity: the same object passed again would keep the earlier edits,
  // which is why each opening needs a new one. Storing it in opened makes the condition false on
  // the next pass and so ends the loop. Null changes nothing, so the content survives closing.
  if (coach && coach !== opened) {
    setOpened(coach);
    setDraft(coach);
  }
  const [isSaving, change] = useChange();
  const { id, email, nickname, course_ids: chosen } = draft;
  const isNew = id === undefined;
  // The email matters only for a new instructor, since an existing one's can't be changed here.
  // With an id, the nickname 'Al' is enough; without one, the email must also contain '@'.
  const isComplete = nickname.trim().length >= SHORTEST && (!isNew || email.includes('@'));
  // Fields that aren't given are kept, the id among them, so typing can't turn an existing
  // instructor into a new one.
  const write = (part: Partial<CoachDraft>) => setDraft({ ...draft, ...part });
  const finish = (notice: string) => {
    onClose();
    toast(notice);
    reload();
  };

  const save = () =>
    change(() => saveCoach(academyId, draft), {
      done: () =>
        finish(
          t(
            isNew
              ? 'academy.manage.instructorAddedTheyCanSignInOnId'
              : 'academy.manage.changesSavedId',
          ),
        ),
    });
  // Takes the id as a parameter because the draft's may be undefined; the footer offers removal
  // only after checking that. The notice uses the name from opened, not one that was half changed
  // in the input.
  const remove = (one: string) =>
    change(() => removeCoach(academyId, one), {
      done: () => finish(t('academy.manage.removedId', { nickname: opened.nickname })),
    });

  // A new instructor arrives with an empty nickname and gets the general title, which doesn't
  // change during typing.
  const title = opened.nickname || t('academy.manage.newInstructorId');
  return (
    <Sheet
      keyboardAware
      open={coach !== null}
      locked={isSaving}
      onClose={onClose}
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        <>
          <Button
            title={t(isNew ? 'academy.manage.addInstructorId' : 'academy.manage.saveId')}
            disabled={!isComplete}
            loading={isSaving}
            onPress={() => void save()}
          />
          {id !== undefined && (
            <Button
              kind="danger"
              title={t('academy.manage.removeInstructorId')}
              disabled={isSaving}
              onPress={() => void remove(id)}
            />
          )}
        </>
      }
    >
      <SheetTitle>{title}</SheetTitle>
      {isNew && (
        <LabelledInput
          ltr
          code
          keyboardType="email-address"
          label={t('academy.manage.instructorsEmailAddressId')}
          value={email}
          onChangeText={(text) => write({ email: text })}
        />
      )}
      <LabelledInput
        label={t('admin.provider.nameId')}
        placeholder={t('academy.manage.displayNameExampleId')}
        value={nickname}
        onChangeText={(text) => write({ nickname: text })}
        maxLength={30}
      />
      <Txt size={13} dim={2}>
        {t('academy.manage.coursesTheyManageId')}
      </Txt>
      {courses.length === 0 ? (
        <Txt dim={2}>{t('academy.manage.addACourseFirstId')}</Txt>
      ) : (
        <View
          role="group"
          aria-label={t('academy.manage.coursesTheyManageId')}
          style={styles.courses}
        >
          {courses.map((course) => {
            // A press toggles the course: with ['a', 'b'] chosen, pressing a leaves ['b'], and
            // pressing c gives ['a', 'b', 'c'].
            const isOn = chosen.includes(course.id);
            // Taking the course out first means that adding it back can't list it twice.
            const others = chosen.filter((one) => one !== course.id);
            return (
              <Chip
                key={course.id}
                isOneOfMany
                isOn={isOn}
                onPress={() => write({ course_ids: isOn ? others : [...others, course.id] })}
              >
                {course.title}
              </Chip>
            );
          })}
        </View>
      )}
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
  courses: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
});
