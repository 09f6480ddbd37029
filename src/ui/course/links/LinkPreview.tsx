/*
 * Shows each lesson line with its title, then its fault or else the platform, then the link and
 * description if they aren't empty, and the save button below. It holds no state: the rows come
 * finished from the caller, and a press only calls `onSave`. One row with a fault disables the
 * button for the whole list.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { LRM } from '@/i18n/text';
import { Button, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import type { LinkLessonRow } from './link-rows';

interface LinkPreviewProps {
  /**
   * Each `line` must be unique, since it is the React key. `linkRows` skips blank lines but still
   * counts them, so a text with an empty second line gives rows 1 and 3.
   */
  rows: LinkLessonRow[];
  isSaving: boolean;
  onSave: () => void;
}

/** The lessons found in the text, with their faults. Saving needs all of them to be valid. */
export function LinkPreview({ rows, isSaving, onSave }: LinkPreviewProps) {
  const theme = useTheme();
  return (
    <>
      <View style={[styles.box, { backgroundColor: theme.surface }]}>
        {rows.map(({ line, lesson, error, platform }) => (
          <View key={line} style={styles.row}>
            <Txt w="bold">{t('course.links.rowTitle', { line, title: lesson.title })}</Txt>
            <Txt size={13.5} color={error === undefined ? theme.accent : theme.danger}>
              {error ?? platform}
            </Txt>
            {lesson.source_url !== '' && (
              <Txt size={13} dim={3} numberOfLines={1}>
                {LRM + lesson.source_url}
              </Txt>
            )}
            {lesson.about !== '' && (
              <Txt size={13} dim={2} numberOfLines={3} textFlow="content">
                {lesson.about}
              </Txt>
            )}
          </View>
        ))}
      </View>
      <Button
        title={t('course.links.save')}
        disabled={rows.some(({ error }) => error !== undefined)}
        loading={isSaving}
        onPress={onSave}
      />
    </>
  );
}

const styles = StyleSheet.create({
  box: { gap: 14, padding: 14, borderRadius: radius.l },
  row: { gap: 2 },
});
