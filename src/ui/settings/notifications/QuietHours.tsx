import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { LabelledInput, Press, Txt, underWhite } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { type QuietPeriod, withDay } from './mention-form';

const DAYS = [
  t('settings.sunMentions'),
  t('settings.monMentions'),
  t('settings.tueMentions'),
  t('settings.wedMentions'),
  t('settings.thuMentions'),
  t('settings.friMentions'),
  t('settings.satMentions'),
];

interface QuietHoursProps {
  period: QuietPeriod;
  onChange: (period: QuietPeriod) => void;
  onDelete: () => void;
}

/** Days, and the hours of them in which mentions make no notice. */
export function QuietHours({ period, onChange, onDelete }: QuietHoursProps) {
  const theme = useTheme();
  const { days, from, to } = period;
  return (
    <View style={[styles.box, { borderColor: theme.line, backgroundColor: theme.surface }]}>
      <View style={styles.days}>
        {DAYS.map((name, day) => {
          const isOn = days.includes(day);
          return (
            <Press
              key={name}
              accessibilityRole="checkbox"
              accessibilityState={{ checked: isOn }}
              hitSlop={3}
              onPress={() => onChange({ ...period, days: withDay(days, day) })}
              style={[
                styles.day,
                { backgroundColor: isOn ? underWhite(theme, theme.accent) : theme.surface2 },
              ]}
            >
              <Txt w="bold" size={13} center color={isOn ? theme.accentInk : theme.ink2}>
                {name}
              </Txt>
            </Press>
          );
        })}
      </View>
      <View style={styles.times}>
        <Time
          label={t('ads.ofAds')}
          placeholder="22:00"
          value={from}
          onChange={(time) => onChange({ ...period, from: time })}
        />
        <Time
          label={t('settings.toMentions')}
          placeholder="07:00"
          value={to}
          onChange={(time) => onChange({ ...period, to: time })}
        />
      </View>
      <Press onPress={onDelete} style={styles.delete}>
        <Txt w="bold" size={14} color={theme.danger}>
          {t('admin.chat.deleteId')}
        </Txt>
      </Press>
    </View>
  );
}

interface TimeProps {
  label: string;
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
}

const Time = ({ onChange, ...field }: TimeProps) => (
  <View style={styles.time}>
    <LabelledInput
      ltr
      code
      {...field}
      onChangeText={onChange}
      maxLength={5}
      keyboardType="numbers-and-punctuation"
    />
  </View>
);

const styles = StyleSheet.create({
  box: { gap: 12, padding: 12, borderWidth: 1, borderRadius: radius.m },
  days: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  /** A week of short names fits into one line of a small phone. */
  day: {
    flexGrow: 1,
    minWidth: 38,
    minHeight: 44,
    justifyContent: 'center',
    paddingHorizontal: 4,
    borderRadius: 10,
  },
  times: { flexDirection: 'row', gap: 12 },
  time: { flex: 1, minWidth: 0 },
  delete: { alignSelf: 'flex-start', minHeight: 44, justifyContent: 'center' },
});
