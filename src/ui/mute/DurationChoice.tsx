/*
 * Offers the lengths of a mute and, once a date is chosen as its end, two text fields for the day
 * and the time. The choice itself belongs to the parent: each change is sent up as a partial one
 * to be merged, and the typed texts are passed on unparsed.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import {
  Caption,
  isChosenByArrow,
  type InputProps,
  LabelledInput,
  ResponsiveRow,
  RowChoice,
} from '../kit';
import { durations, type MuteChoice } from './mute-choice';

interface DurationChoiceProps {
  choice: MuteChoice;
  onChange: (change: Partial<MuteChoice>) => void;
  disabled: boolean;
}

export function DurationChoice({ choice, onChange, disabled }: DurationChoiceProps) {
  const title = t(choice.mode === 'custom' ? 'mute.optionalDuration' : 'mute.duration');
  // Whether the date field should take the focus. It starts as false, so a sheet that opens with a
  // date already set doesn't pull the focus there.
  const [isLed, setIsLed] = useState(false);
  return (
    <>
      <Caption>{title}</Caption>
      <View style={styles.options}>
        <RowChoice
          label={title}
          options={durations().map(([value, label]) => ({ value, title: label }))}
          value={choice.duration}
          disabled={disabled}
          onChange={(duration) => {
            // Set along with the new duration, because autofocus acts when the field mounts, in
            // the render that follows. Choosing by arrow key doesn't move the focus to the field.
            setIsLed(!isChosenByArrow());
            onChange({ duration });
          }}
        />
      </View>
      {choice.duration === 'date' && (
        <ResponsiveRow>
          <Field
            // Focused when the user chooses a date, since it may be out of sight below.
            autoFocus={isLed}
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

/**
 * The caller's props come last and so win over `ltr` and `code`.
 */
function Field({ label, ...rest }: InputProps & { label: string }) {
  return (
    <View style={styles.field}>
      <LabelledInput ltr code label={label} {...rest} />
    </View>
  );
}

const styles = StyleSheet.create({
  /** The rows have side padding of their own. */
  options: { marginHorizontal: -16 },
  field: {
    flexGrow: 1,
    flexShrink: 1,
    flexBasis: 'auto',
    minWidth: 0,
    gap: 4,
    justifyContent: 'flex-end',
  },
});
