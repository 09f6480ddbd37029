/*
 * Shows one quiet period as seven day buttons, two time fields and a delete button. It keeps no
 * state: each change passes a whole new period to `onChange`, and the parent returns it as
 * `period`. Nothing is validated here, so unfinished input travels up as well, and the parent form
 * checks its periods before it saves them.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { LabelledInput, Press, Txt, underWhite } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { type QuietPeriod, withDay } from './mention-form';

/**
 * The index is the number kept in `days`, from 0 for Sunday to 6 for Saturday. Another order here
 * would put the wrong names on stored days.
 */
const DAYS = [
  t('settings.sunMentions'),
  t('settings.monMentions'),
  t('settings.tueMentions'),
  t('settings.wedMentions'),
  t('settings.thuMentions'),
  t('settings.friMentions'),
  t('settings.satMentions'),
];

/** Where a week doesn't fit into one line, it breaks into these parts: no day is left alone. */
const PARTS_OF_WEEK = [
  [0, 1, 2, 3],
  [4, 5, 6],
];

interface QuietHoursProps {
  period: QuietPeriod;
  onChange: (period: QuietPeriod) => void;
  onDelete: () => void;
}

/** A period in which mentions cause no notifications: some days, and the hours. */
export function QuietHours({ period, onChange, onDelete }: QuietHoursProps) {
  const theme = useTheme();
  const { days, from, to } = period;
  // Each part of the week grows by its number of days, so the days stay about equally wide when
  // both parts share a line: 70 of spare width is split into 40 and 30, or 10 a day. When the week
  // wraps, each part fills its own line.
  return (
    <View style={[styles.box, { borderColor: theme.line, backgroundColor: theme.surface }]}>
      <View style={styles.week}>
        {PARTS_OF_WEEK.map((part) => (
          <View key={part[0]} style={[styles.days, { flexGrow: part.length }]}>
            {part.map((day) => (
              <Day
                key={day}
                name={DAYS[day]!}
                isOn={days.includes(day)}
                onPress={() => onChange({ ...period, days: withDay(days, day) })}
              />
            ))}
          </View>
        ))}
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

interface DayProps {
  name: string;
  isOn: boolean;
  onPress: () => void;
}

/**
 * The `hitSlop` of 3 is half the gap of 6 between days, so the touch areas of neighbours meet but
 * don't overlap.
 */
function Day({ name, isOn, onPress }: DayProps) {
  const theme = useTheme();
  return (
    <Press
      accessibilityRole="checkbox"
      accessibilityState={{ checked: isOn }}
      hitSlop={3}
      onPress={onPress}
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
}

interface TimeProps {
  label: string;
  placeholder: string;
  value: string;
  onChange: (value: string) => void;
}

/**
 * Takes `onChange` out because the input reports its text through `onChangeText`; the other props
 * pass through unchanged. Five characters are just enough for a time such as 22:00, and a
 * half-typed "22:" is reported too.
 */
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

/**
 * Seven days of 38 and six gaps of 6 take 302. The padding and border of the box add 26, and the
 * form around it 32, so the week fits into one line from a width of 360. Names too long for
 * `minWidth` make it wrap sooner.
 */
const styles = StyleSheet.create({
  box: { gap: 12, padding: 12, borderWidth: 1, borderRadius: radius.m },
  week: { flexDirection: 'row', flexWrap: 'wrap', gap: 6 },
  days: { flexDirection: 'row', gap: 6 },
  /** Lets a week of short names fit into one line of a small phone. */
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
