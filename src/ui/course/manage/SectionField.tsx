import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ChipChoice, Input } from '../../kit';

interface SectionFieldProps {
  value: string;
  onChange: (section: string) => void;
  /** The course's sections; null until they have loaded. */
  known: readonly string[] | null;
  disabled?: boolean;
}

/** The field for a lesson's section. Existing ones can be chosen, new ones typed. */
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
  /** As high as a row of chips, which would otherwise push the button below away from a finger. */
  awaited: { height: 44 },
});
