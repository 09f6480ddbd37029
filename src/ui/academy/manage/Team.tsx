/*
 * Lays out an academy's courses and staff, and holds which of the two sheets is open. Both sheets
 * stay mounted and are steered by props, so they can keep what they hold while closed. Nothing in
 * the team is changed locally: a sheet saves, calls reload, and the lists follow from the new team
 * prop.
 */
import { useState } from 'react';
import { t } from '@/i18n';
import { GrowIn, Hint, Row, SafeScrollView, Section } from '../../kit';
import { type AcademyTeam, type CoachDraft, newCoach, type Teacher } from './academy-team';
import { CourseBlock } from './CourseBlock';
import { InstructorSheet } from './InstructorSheet';
import { NewCourseSheet } from './NewCourseSheet';
import { StaffRow } from './StaffRow';

interface TeamProps {
  academyId: string;
  team: AcademyTeam;
  reload: () => void;
}

/** The courses of an academy and who teaches them. */
export function Team({ academyId, team, reload }: TeamProps) {
  const { courses, groups, staff } = team;
  // State ignores later values of its argument, so this stays the list of the first render. If
  // that was a and b and a reload brings c, only c is passed isStill as false; the others remain
  // still.
  const [firstCourses] = useState(courses);
  const [isAddingCourse, setAddingCourse] = useState(false);
  // Null means closed. A draft both opens the instructor sheet and fills it.
  const [coach, setCoach] = useState<CoachDraft | null>(null);
  // Builds a new object on each press, which InstructorSheet relies on to notice an opening.
  // Pressing the same person again therefore starts from the loaded values and not from abandoned
  // edits. Only the fields that can be edited and the id are taken over.
  const edit = ({ id, email, nickname, course_ids }: Teacher) =>
    setCoach({ id, email, nickname, course_ids });
  return (
    <>
      <SafeScrollView>
        <Section ofWords title={t('academy.manage.coursesAndSupportGroupsId')}>
          {courses.map((course) => (
            <GrowIn key={course.id} isStill={firstCourses.some(({ id }) => id === course.id)}>
              <CourseBlock course={course} groups={groups} staff={staff} />
            </GrowIn>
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
        academyId={academyId}
        open={isAddingCourse}
        onClose={() => setAddingCourse(false)}
        reload={reload}
      />
      <InstructorSheet
        academyId={academyId}
        coach={coach}
        courses={courses}
        onClose={() => setCoach(null)}
        reload={reload}
      />
    </>
  );
}
