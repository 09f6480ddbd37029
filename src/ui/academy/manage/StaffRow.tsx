/*
 * Shows one member of the staff with email, number of devices and, unless it is the owner, the
 * titles of their courses. The same content is wrapped in a pressable row or a plain one,
 * depending on whether onPress is given.
 */
import { StyleSheet, View } from 'react-native';
import { formatNumber, t } from '@/i18n';
import { commaList } from '@/i18n/format';
import type { AcademyCourseRecord } from '@/lib/records';
import { Avatar, Facts, Icon, Pill, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import type { Teacher } from './academy-team';

interface StaffRowProps {
  person: Teacher;
  courses: AcademyCourseRecord[];
  /** Missing for the owner. */
  onPress?: () => void;
}

/**
 * Counts of 0, 1 and 2 have texts of their own, and from 3 on the formatted number is put into a
 * shared one. The caller leaves out a null count before it gets here.
 */
function deviceCount(devices: number): string {
  if (devices === 0) return t('academy.manage.hasntSignedInYetId');
  if (devices === 1) return t('academy.manage.1DeviceId');
  if (devices === 2) return t('academy.manage.2DevicesId');
  return t('academy.manage.devicesId', { devices: formatNumber(devices) });
}

export function StaffRow({ person, courses, onPress }: StaffRowProps) {
  const theme = useTheme();
  const { id, nickname, email, role, devices, course_ids: theirs } = person;
  // The role picks between the owner's pill and the arrow, but onPress alone makes the row
  // pressable. The caller has to keep them in step, as Team does by passing onPress for coaches
  // only.
  const isOwner = role === 'owner';
  // Turns course ids into titles in the order of the person's list. An id without a matching
  // course gives undefined in its place instead of throwing.
  const titles = theirs.map((one) => courses.find((course) => course.id === one)?.title);
  const content = (
    <>
      <Avatar name={nickname} seed={id} size={44} />
      <View style={styles.words}>
        <Txt w="bold">{nickname}</Txt>
        <Facts size={13} dim={3} of={[email, devices != null && deviceCount(devices)]} />
        {!isOwner && (
          <Txt size={13} dim={2}>
            {commaList(titles) || t('academy.manage.noCoursesAssignedId')}
          </Txt>
        )}
      </View>
      {isOwner ? (
        <Pill text={t('settings.ownerSettings')} />
      ) : (
        <Icon name="next" size={18} color={theme.ink3} />
      )}
    </>
  );
  return onPress ? (
    <Press dim={false} onPress={onPress} style={styles.row}>
      {content}
    </Press>
  ) : (
    <View style={styles.row}>{content}</View>
  );
}

const styles = StyleSheet.create({
  row: {
    minHeight: 64,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 12,
    paddingHorizontal: 16,
    paddingVertical: 10,
  },
  words: { flex: 1, minWidth: 0 },
});
