/*
 * Lets the user choose when a message is sent, by a preset or by day, hour and minute. The choice
 * is kept as those three parts, counted from the moment the sheet opened, and the timestamp is
 * derived from them on each render. A repeating clock checks that timestamp and the presets
 * against the current time. A preset passes its time to `onPick` at once, while the footer button
 * passes the derived one.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t, tDynamic } from '@/i18n';
import { clock, dateTime } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import { dateNow } from '@/platform/time';
import {
  Button,
  Chip,
  ChipStrip,
  chosenByArrows,
  Icon,
  Press,
  Sheet,
  Txt,
  useClockUntil,
  useOpenings,
} from '../kit';
import { useTheme } from '../kit/look/theme';
import {
  type ChosenTime,
  DAY_CHOICES,
  firstChoice,
  isAhead,
  localTime,
  MINUTE_CHOICES,
  presets,
  whenLabel,
} from './schedule-times';

export { whenLabel } from './schedule-times';

export interface ScheduleSheetProps {
  open: boolean;
  /** Set while the chosen time is being sent. */
  locked?: boolean;
  onClose: () => void;
  /** Receives the time; the caller closes the sheet. */
  onPick: (time: number) => void;
  /** The time to start from. */
  initial?: number;
}

export function ScheduleSheet(props: ScheduleSheetProps) {
  const openings = useOpenings(props.open);
  // A new count gives a new `key`, which discards the earlier choice and opening time. Nothing is
  // mounted while the count is 0.
  return openings > 0 ? <Visit key={openings} {...props} /> : null;
}

/** How often to check that the chosen time is still far enough away. */
const REPEAT_MS = 5_000;

/** Mounted anew each time the sheet opens. */
function Visit({ open, locked = false, onClose, onPick, initial }: ScheduleSheetProps) {
  const theme = useTheme();
  // Stays fixed for the whole visit because `dayOffset` counts from it. If it moved on at
  // midnight, the same offset would suddenly mean the next date.
  const [openedAt] = useState(dateNow);
  // Minutes go to the nearest quarter within the same hour. Without `initial`, opening at 13:07
  // selects 14:00, and opening at 23:10 selects 00:15 with a `dayOffset` of 1.
  const [chosen, setChosen] = useState(() => firstChoice(openedAt, initial));
  // Merges a partial change, so that each control replaces its own part and leaves the other two
  // alone.
  const choose = (change: Partial<ChosenTime>) => setChosen({ ...chosen, ...change });
  const time = localTime(openedAt, chosen);
  const now = useClockUntil(open ? openedAt : null, REPEAT_MS);
  // Uses the running clock rather than `openedAt`, as a valid choice can expire while the sheet is
  // open. More than a minute must remain: 14:00 is refused from 13:59:00 on.
  const isValid = isAhead(time, now);

  // While the time is too close, the button is disabled and its label says why. Presets are
  // filtered by the same rule, so the one for 21:00 is gone from 20:59 on.
  return (
    <Sheet
      open={open}
      locked={locked}
      onClose={onClose}
      accessibilityLabel={t('ScheduleSheet.scheduleMessageSchedulesheet')}
      bodyStyle={styles.body}
      footer={
        <Button
          title={
            isValid
              ? t('ScheduleSheet.sendSchedulesheet', { arg1: whenLabel(time) })
              : t('api.send_at_past')
          }
          disabled={!isValid}
          loading={locked}
          onPress={() => onPick(time)}
        />
      }
    >
      <View style={styles.title}>
        <Icon name="calendar" color={theme.accent} />
        <Txt w="bold" size={18} accessibilityRole="header" style={styles.shrinks}>
          {t('ScheduleSheet.scheduleMessageSchedulesheet')}
        </Txt>
      </View>
      <View style={styles.wrapping}>
        {presets(now).map((preset) => (
          <Chip key={preset.key} onPress={() => onPick(preset.time)}>
            {tDynamic(preset.key)}
          </Chip>
        ))}
      </View>

      <Txt dim={2} size={13}>
        {t('date.day')}
      </Txt>
      <ChipStrip fadeColor={theme.surface} style={styles.wide}>
        <View
          {...chosenByArrows}
          accessibilityRole="radiogroup"
          accessibilityLabel={t('date.day')}
          style={styles.strip}
        >
          {Array.from({ length: DAY_CHOICES }, (_, dayOffset) => {
            // Only the date is shown, so noon serves as a time that clock changes around midnight
            // can't push onto a neighbouring day.
            const day = localTime(openedAt, { dayOffset, hour: 12, minute: 0 });
            // Covers offsets 0 and 1; from 2 on the lookup gives undefined and the weekday is
            // used.
            const names = [t('date.today'), t('date.tomorrow')];
            return (
              <Chip
                key={dayOffset}
                isOn={dayOffset === chosen.dayOffset}
                onPress={() => choose({ dayOffset })}
                sub={dateTime(day, { day: 'numeric', month: 'short' })}
              >
                {names[dayOffset] ?? dateTime(day, { weekday: 'short' })}
              </Chip>
            );
          })}
        </View>
      </ChipStrip>

      <Txt dim={2} size={13}>
        {t('ScheduleSheet.timeSchedulesheet')}
      </Txt>
      <View style={styles.time}>
        <Hour step={-1} chosen={chosen} openedAt={openedAt} choose={choose} />
        <Txt w="bold" size={28} center accessibilityLiveRegion="polite" style={styles.clock}>
          {clock(time)}
        </Txt>
        <Hour step={1} chosen={chosen} openedAt={openedAt} choose={choose} />
      </View>
      <View
        {...chosenByArrows}
        accessibilityRole="radiogroup"
        accessibilityLabel={t('ScheduleSheet.timeSchedulesheet')}
        style={[styles.wrapping, styles.centred]}
      >
        {MINUTE_CHOICES.map((minute) => (
          <Chip key={minute} isOn={minute === chosen.minute} onPress={() => choose({ minute })}>
            {`${LRM}:${String(minute).padStart(2, '0')}`}
          </Chip>
        ))}
      </View>
    </Sheet>
  );
}

/** Moves the time by an hour on the same day. Its spoken label is the resulting time. */
function Hour({
  step,
  chosen,
  openedAt,
  choose,
}: {
  step: 1 | -1;
  chosen: ChosenTime;
  /**
   * Must be the value that the sheet itself counts from, or the spoken time could differ from the
   * one that gets chosen.
   */
  openedAt: number;
  choose: (change: Partial<ChosenTime>) => void;
}) {
  const theme = useTheme();
  // Adding 24 keeps the remainder from going negative: 0 with step -1 gives 23, and 23 with step 1
  // gives 0. The day isn't carried over, so 23 to 0 jumps back to the start of the same day.
  const hour = (chosen.hour + 24 + step) % 24;
  return (
    <Press
      accessibilityLabel={clock(localTime(openedAt, { ...chosen, hour }))}
      onPress={() => choose({ hour })}
      style={[styles.hour, { backgroundColor: theme.surface2 }]}
    >
      <Icon name={step < 0 ? 'back' : 'next'} color={theme.ink} />
    </Press>
  );
}

/**
 * The negative margin of `wide` cancels the side padding of `body`, letting the day strip reach
 * the sheet's edges, so the two numbers must match.
 */
const styles = StyleSheet.create({
  body: { gap: 12, paddingHorizontal: 16, paddingBottom: 16 },
  title: { flexDirection: 'row', alignItems: 'center', gap: 10 },
  shrinks: { flexShrink: 1 },
  wrapping: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  centred: { justifyContent: 'center' },
  wide: { marginHorizontal: -16 },
  strip: { flexDirection: 'row', gap: 8 },
  time: { flexDirection: 'row', alignItems: 'center', justifyContent: 'center', gap: 16 },
  clock: { minWidth: 120 },
  hour: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
