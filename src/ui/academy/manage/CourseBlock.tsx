/*
 * Shows one course with its groups and the names of its coaches. The lists passed in cover the
 * whole academy, and each block picks its own entries by course id while rendering, so the parent
 * can give the same arrays to all blocks. Pressing a group opens its chat directly.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { openChatScreen } from '@/lib/navigation';
import type { AcademyCourseRecord, SupportGroupRecord } from '@/lib/records';
import { Icon, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { Teacher } from './academy-team';

interface CourseBlockProps {
  course: AcademyCourseRecord;
  /** The groups of all courses. */
  groups: SupportGroupRecord[];
  staff: Teacher[];
}

/** A course with its students' group and its coaches. */
export function CourseBlock({ course, groups, staff }: CourseBlockProps) {
  const theme = useTheme();
  // Only the role 'coach' counts, so the owner isn't named here. With coach A on ['c1'] and coach
  // B on ['c1', 'c2'], course c1 lists A and B, and c2 lists B. When the joined names come out
  // empty, the text for none takes their place.
  const coaches = staff
    .filter(({ role, course_ids: theirs }) => role === 'coach' && theirs.includes(course.id))
    .map(({ nickname }) => nickname);
  return (
    <View style={styles.block}>
      <Txt w="bold" size={16} accessibilityRole="header" aria-level={3}>
        {course.title}
      </Txt>
      {groups
        .filter((group) => group.course_id === course.id)
        .map((group) => (
          <Press key={group.id} onPress={() => openChatScreen(group.id)} style={styles.group}>
            <Icon name="chats" size={20} color={theme.accent} />
            <Txt color={theme.accent} style={styles.title}>
              {group.title}
            </Txt>
            {group.member_count != null && (
              <Txt size={13} dim={3}>
                {LRM + formatNumber(group.member_count)}
              </Txt>
            )}
          </Press>
        ))}
      <Txt size={13.5} dim={2}>
        {`${t('academy.manage.instructorsId')} ${commaList(coaches) || t('academy.manage.noneId')}`}
      </Txt>
    </View>
  );
}

/**
 * The minimum height keeps a group row easy to tap. With flex 1 and minWidth 0 a long title
 * shrinks, and the member count keeps its place at the end of the row.
 */
const styles = StyleSheet.create({
  block: { gap: 2, paddingHorizontal: 16, paddingVertical: 12 },
  group: { minHeight: 44, flexDirection: 'row', alignItems: 'center', gap: 10 },
  title: { flex: 1, minWidth: 0 },
});
