import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { LessonRecord } from '@/lib/records';
import { Icon, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';

/** Shown in place of the upload for a lesson that is played from a link. */
export function SourceNote({ lesson }: { lesson: LessonRecord }) {
  const theme = useTheme();
  return (
    <View style={styles.note}>
      <Icon name="link" size={20} color={theme.ink2} />
      <Txt dim={2} style={styles.text}>
        {t(lesson.source === 'integration' ? 'course.links.academyTitle' : 'course.links.external')}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  note: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  text: { flex: 1, minWidth: 0 },
});
