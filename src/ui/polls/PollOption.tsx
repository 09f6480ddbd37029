import { useEffect } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { formatNumber, t } from '@/i18n';
import { commaList, percentage } from '@/i18n/format';
import { LRM } from '@/i18n/text';
import type { PollOptionRecord } from '@/lib/records';
import { CALM, Icon, Press, Txt } from '../kit';
import { useInterfaceScale } from '../kit/look/theme';
import { votesText } from './poll-rules';
import { Tick } from './Tick';

/** How a quiz marks an option; null while the answer isn't known. */
export type Verdict = 'correct' | 'wrong choice' | 'other' | null;

/** "moves": grows in and follows every vote. "waits": stays empty, while another copy grows. */
type BarMotion = 'moves' | 'stands' | 'waits';

interface PollOptionProps {
  option: PollOptionRecord;
  /** Its share of the votes; null on the ballot. */
  percent: number | null;
  isChosen: boolean;
  verdict: Verdict;
  /** Several can be chosen, until the choice is sent. */
  multiple: boolean;
  /** The number of votes, where the ballot tells it. */
  count: number | null;
  ink: string;
  /** Colour of the tick, the bar and the icon behind the text. */
  mark: string;
  bar: BarMotion;
  /** Absent where the user can't vote. */
  onPress?: () => void;
}

/** One option of a poll: first to be chosen, later with its share of the votes. */
export function PollOption({
  option,
  percent,
  isChosen,
  verdict,
  multiple,
  count,
  ink,
  mark,
  bar,
  onPress,
}: PollOptionProps) {
  const scale = useInterfaceScale();
  const hasResult = percent !== null;
  const spoken = [
    option.text,
    hasResult && percentage(percent),
    count !== null && votesText(count),
    verdict === 'correct' && t('Poll.correctAnswerPoll'),
    verdict === 'wrong choice' && t('Poll.incorrectAnswerPoll'),
  ];
  return (
    <Press
      accessibilityRole={multiple ? 'checkbox' : 'button'}
      accessibilityState={multiple ? { checked: isChosen } : { selected: isChosen }}
      accessibilityLabel={commaList(spoken)}
      disabled={!onPress}
      dim={false}
      onPress={onPress}
      style={[styles.option, !onPress && styles.still]}
    >
      <View style={styles.line}>
        <View style={{ minWidth: CELL * scale }}>
          {hasResult ? (
            <Txt w="bold" size={14} color={ink}>
              {percentage(percent)}
            </Txt>
          ) : (
            <Tick isOn={isChosen} color={mark} ring={ink} />
          )}
        </View>
        <Txt size={14.5} color={ink} textFlow="content" style={styles.words}>
          {option.text}
        </Txt>
        {hasResult && (isChosen || verdict === 'correct') && (
          <Icon name={verdict === 'wrong choice' ? 'close' : 'check'} size={16} color={mark} />
        )}
        {count !== null && (
          <Txt w="bold" size={13} color={ink}>
            {LRM + formatNumber(count)}
          </Txt>
        )}
      </View>
      <View style={styles.under}>
        {hasResult ? (
          <Bar percent={percent} color={mark} motion={bar} />
        ) : (
          <View style={styles.divider} />
        )}
      </View>
    </Press>
  );
}

interface BarProps {
  percent: number;
  color: string;
  motion: BarMotion;
}

function Bar({ percent, color, motion }: BarProps) {
  const length = useSharedValue(motion === 'stands' ? percent : 0);
  useEffect(() => {
    if (motion === 'moves') length.set(withTiming(percent, CALM));
    if (motion === 'stands') length.set(percent);
  }, [length, motion, percent]);
  const shown = useAnimatedStyle(() => ({ width: `${length.get()}%` }));
  return (
    <View style={styles.track}>
      <Animated.View style={[styles.bar, { backgroundColor: color }, shown]} />
    </View>
  );
}

/** Holds "100%" or the tick, so that the words don't move when one replaces the other. */
const CELL = 42;
const BAR = 4;
const GREY = 'rgba(128,128,128,0.25)';

const styles = StyleSheet.create({
  option: { minHeight: 44, justifyContent: 'flex-end' },
  still: { pointerEvents: 'none' },
  line: { flexDirection: 'row', alignItems: 'center', gap: 6, paddingVertical: 7 },
  words: { flex: 1, minWidth: 0 },
  under: { height: BAR, justifyContent: 'flex-end' },
  divider: { height: StyleSheet.hairlineWidth, backgroundColor: 'rgba(128,128,128,0.5)' },
  track: { height: BAR, borderRadius: BAR / 2, backgroundColor: GREY, overflow: 'hidden' },
  bar: { height: BAR, borderRadius: BAR / 2 },
});
