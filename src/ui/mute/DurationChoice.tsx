import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { Input, type InputProps, ResponsiveRow, Txt, walkedByArrows } from '../kit';
import { durations, type MuteChoice } from './mute-choice';
import { Radio } from './Radio';

interface DurationChoiceProps {
  choice: MuteChoice;
  onChange: (change: Partial<MuteChoice>) => void;
  disabled: boolean;
}

export function DurationChoice({ choice, onChange, disabled }: DurationChoiceProps) {
  const title = t(choice.mode === 'custom' ? 'mute.optionalDuration' : 'mute.duration');
  const [first] = useState(choice.duration);
  return (
    <>
      <Txt w="bold" accessibilityRole="header">
        {title}
      </Txt>
      <View
        {...walkedByArrows}
        accessibilityRole="radiogroup"
        accessibilityLabel={title}
        style={styles.options}
      >
        {durations().map(([duration, label]) => (
          <Radio
            key={duration}
            label={label}
            isSelected={choice.duration === duration}
            disabled={disabled}
            onPress={() => onChange({ duration })}
          />
        ))}
      </View>
      {choice.duration === 'date' && (
        <ResponsiveRow>
          <Field
            // Whoever chooses a date is led to it: it may lie out of sight below.
            autoFocus={first !== 'date'}
            label={t('mute.date')}
            placeholder={t('mute.datePattern')}
            maxLength={10}
            value={choice.date}
            onChangeText={(date) => onChange({ date })}
            editable={!disabled}
          />
          <Field
            label={t('mute.time')}
            placeholder={t('mute.timePattern')}
            maxLength={5}
            value={choice.time}
            onChangeText={(time) => onChange({ time })}
            editable={!disabled}
          />
        </ResponsiveRow>
      )}
    </>
  );
}

function Field({ label, ...rest }: InputProps & { label: string }) {
  return (
    <View style={styles.field}>
      <Txt w="bold" size={13}>
        {label}
      </Txt>
      <Input ltr code accessibilityLabel={label} {...rest} />
    </View>
  );
}

const styles = StyleSheet.create({
  options: { gap: 5 },
  field: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 'auto',
    minWidth: 0,
    gap: 4,
    justifyContent: 'flex-end',
  },
});
