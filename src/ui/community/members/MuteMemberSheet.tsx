/*
 * Asks how long a member is to be muted and reports the answer in seconds. A preset reports at
 * once, the custom duration is a count times a unit, and a third way passes no seconds at all. All
 * three go through `mute`, which closes the sheet before it reports. The caller owns the open
 * state through `member`, while the custom duration is kept here and starts afresh for each
 * member.
 */
import { useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { localizeDisplayName } from '@/i18n/server';
import type { MemberRecord } from '@/lib/records';
import { toast } from '@/lib/toast';
import { Button, ChipChoice, Input, Sheet, Txt } from '../../kit';

interface MuteMemberSheetProps {
  /** The member to mute. Null closes the sheet. */
  member: MemberRecord | null;
  onClose: () => void;
  /** Without seconds, the member stays muted until somebody unmutes them. */
  onMute: (member: MemberRecord, seconds?: number) => void;
}

const HOUR = 3600;
const DAY = 24 * HOUR;
const WEEK = 7 * DAY;
/**
 * A month counts as 30 days, or 2,592,000 seconds, whatever the calendar says.
 */
const MONTH = 30 * DAY;

/**
 * A function, not a constant, so that the labels are translated at each render and not once when
 * the module loads.
 */
const presets = () =>
  [
    [HOUR, t('chat.info.1HourId')],
    [DAY, t('chat.info.1DayId')],
    [WEEK, t('chat.info.1WeekId')],
    [MONTH, t('chat.info.1MonthId')],
  ] as const;

const units = () =>
  [
    [HOUR, t('chat.info.hoursId')],
    [DAY, t('chat.info.daysId')],
    [WEEK, t('chat.info.weeksId')],
    [MONTH, t('chat.info.monthsId')],
  ] as const;

/**
 * Keeps the product small enough for exact numbers: at most 99999 months, or 259,197,408,000
 * seconds.
 */
const MOST_DIGITS = 5;
const FIRST = { count: '1', unit: DAY };

/** Chooses how long a member is muted. */
export function MuteMemberSheet({ member, onClose, onMute }: MuteMemberSheetProps) {
  const [{ count, unit }, setCustom] = useState(FIRST);
  const [shown, setShown] = useState(member);
  // Compares during the render, so React renders again before the old values can be seen. From
  // null to a member, the duration goes back to 1 day; from a member to null it stays, so the
  // fields don't change while the sheet closes. The comparison is by identity, so a new copy of
  // the same member resets it too.
  if (member !== shown) {
    setShown(member);
    if (member) setCustom(FIRST);
  }
  const mute = (seconds?: number) => {
    if (!member) return;
    onClose();
    onMute(member, seconds);
  };
  const muteForCustom = () => {
    // An empty field counts as 0, so it gets the notice just like "0" or "000", and the sheet
    // stays open. A count of "3" with weeks gives 3 × 604,800 = 1,814,400 seconds.
    if (Number(count) > 0) mute(Number(count) * unit);
    else toast(t('chat.info.enterANumberForTheDurationId'), 'err');
  };
  const title = `${t('chat.info.muteMemberForId')} ${localizeDisplayName(member?.name ?? '')}`;
  return (
    <Sheet
      open={member !== null}
      onClose={onClose}
      keyboardAware
      accessibilityLabel={title}
      bodyStyle={styles.body}
      footer={
        <>
          <Button title={t('chat.info.muteForTheSelectedDurationId')} onPress={muteForCustom} />
          <Button
            kind="secondary"
            title={t('chat.info.muteUntilIUnmuteThemId')}
            onPress={() => mute()}
          />
        </>
      }
    >
      <Txt w="bold" size={17} numberOfLines={3} accessibilityRole="header">
        {title}
      </Txt>
      <View style={styles.presets}>
        {presets().map(([seconds, label]) => (
          <Button
            key={seconds}
            small
            kind="secondary"
            title={label}
            onPress={() => mute(seconds)}
            style={styles.preset}
          />
        ))}
      </View>
      <Txt size={13} dim={2}>
        {t('chat.info.orChooseACustomDurationId')}
      </Txt>
      <Input
        ltr
        keyboardType="number-pad"
        maxLength={MOST_DIGITS}
        accessibilityLabel={t('chat.info.orChooseACustomDurationId')}
        value={count}
        onChangeText={(text) => setCustom({ unit, count: text.replace(/\D/g, '') })}
      />
      <ChipChoice
        label={t('chat.info.orChooseACustomDurationId')}
        options={units()}
        value={unit}
        onChange={(next) => setCustom({ count, unit: next })}
      />
    </Sheet>
  );
}

const styles = StyleSheet.create({
  body: { paddingHorizontal: 20, paddingBottom: 16, gap: 12 },
  presets: { flexDirection: 'row', flexWrap: 'wrap', gap: 8 },
  preset: { minHeight: 44, flexGrow: 1 },
});
