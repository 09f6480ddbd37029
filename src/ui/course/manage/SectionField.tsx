import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ChipChoice, Input } from '../../kit';

interface SectionFieldProps {
  value: string;
  onChange: (section: string) => void;
  /** Those that the course has; null until they are loaded. */
  known: readonly string[] | null;
  disabled?: boolean;
}

/** A lesson's section: a new one is written, one that is there can be chosen. */
export const SectionField = ({ value, onChange, known, disabled = false }: SectionFieldProps) => (
  <View style={styles.field}>
    <Input
      value={value}
      onChangeText={onChange}
      placeholder={t('course.edit.sectionEGBasicsLid')}
      maxLength={80}
      editable={!disabled}
    />
    {known === null && <View style={styles.awaited} />}
    {known !== null && known.length > 0 && (
      <ChipChoice
        label={t('course.edit.sectionEGBasicsLid')}
        options={known.map((section) => [section, section])}
        value={value}
        onChange={(section) => {
          if (!disabled) onChange(section);
        }}
      />
    )}
  </View>
);

const styles = StyleSheet.create({
  field: { gap: 8 },
  /** As high as a row of them, or they would push the button below away from under a finger. */
  awaited: { height: 44 },
});
