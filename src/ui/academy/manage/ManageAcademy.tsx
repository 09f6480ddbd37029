import { useState } from 'react';
import { t } from '@/i18n';
import { isolateLtr } from '@/i18n/text';
import type { AcademyStaffRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import {
  Header,
  Hint,
  Row,
  SafeScrollView,
  Screen,
  ScreenAwaited,
  Section,
  useFailureNotice,
  useLoad,
} from '../../kit';
import { type CoachDraft, loadTeam, newCoach } from './academy-team';
import { CourseBlock } from './CourseBlock';
import { InstructorSheet } from './InstructorSheet';
import { NewCourseSheet } from './NewCourseSheet';
import { StaffRow } from './StaffRow';

/** Where the owner of an academy runs its courses and its staff. */
export function ManageAcademy({ id }: { id: string }) {
  const academy = useStore(({ myAcademies }) => myAcademies.find((one) => one.id === id));
  const { loaded, reload } = useLoad(id, () => loadTeam(id));
  const [isAddingCourse, setAddingCourse] = useState(false);
  const [coach, setCoach] = useState<CoachDraft | null>(null);
  useFailureNotice(loaded);
  const header = (
    <Header
      title={academy?.name ?? t('academy.manage.manageAcademyId')}
      subtitle={academy && isolateLtr(`@${academy.handle}`)}
    />
  );
  if (loaded.kind !== 'ready') {
    return (
      <Screen>
        {header}
        <ScreenAwaited loaded={loaded} retry={reload} />
      </Screen>
    );
  }
  const { courses, groups, staff } = loaded.value;
  const edit = ({ id: one, email, nickname, course_ids }: AcademyStaffRecord) =>
    setCoach({ id: one, email, nickname, course_ids });
  return (
    <Screen>
      {header}
      <SafeScrollView>
        <Section title={t('academy.manage.coursesAndSupportGroupsId')}>
          {courses.map((course) => (
            <CourseBlock key={course.id} course={course} groups={groups} staff={staff} />
          ))}
          <Row
            icon="plus"
            chevron={false}
            title={t('academy.manage.newCourseId')}
            onPress={() => setAddingCourse(true)}
          />
        </Section>
        <Section title={t('academy.manage.instructorsAndDevicesId')}>
          {staff.map((person) => (
            <StaffRow
              key={person.id}
              person={person}
              courses={courses}
              onPress={person.role === 'coach' ? () => edit(person) : undefined}
            />
          ))}
          <Row
            icon="plus"
            chevron={false}
            title={t('academy.manage.newInstructorId')}
            onPress={() => setCoach(newCoach())}
          />
        </Section>
        <Hint>{t('academy.manage.eachInstructorSignsInOnTheirOwnId')}</Hint>
      </SafeScrollView>
      <NewCourseSheet
        academyId={id}
        open={isAddingCourse}
        onClose={() => setAddingCourse(false)}
        reload={reload}
      />
      <InstructorSheet
        academyId={id}
        coach={coach}
        courses={courses}
        onClose={() => setCoach(null)}
        reload={reload}
      />
    </Screen>
  );
}
