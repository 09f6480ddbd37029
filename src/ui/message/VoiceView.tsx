/*
 * Draws a voice message as a button, a row of bars and a time, from values that its parent passes
 * in. It holds no sound; presses go to `onToggle`. Progress is a shared value from 0 to 1 that
 * moves a second, coloured copy of the bars into sight over the first. Between position reports
 * the animation runs by itself, so the bars don't wait for a render.
 */
import { memo, useEffect, useRef } from 'react';
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, {
  cancelAnimation,
  Easing,
  ReduceMotion,
  useAnimatedStyle,
  useSharedValue,
  withTiming,
} from 'react-native-reanimated';
import { t } from '@/i18n';
import { commaList, duration } from '@/i18n/format';
import { steadyNow } from '@/platform/time';
import { Icon, LeftToRight, legible, Press, Txt, underWhite } from '../kit';
import { useTheme } from '../kit/look/theme';
import { AT_REST, barsOf, progressStep } from './voice-progress';

const WIDTH = 180;
const HEIGHT = 26;
const LOUDEST = 24;
/**
 * A silent level still leaves a visible bar: 0.1 gives 2.4 and is raised to 3, while 0.5 gives 12.
 */
const QUIETEST = 3;
/** Least contrast between the bars and their background, from 1 to 21. */
const OF_BARS = 3;

/** A sound's levels in one colour. */
export const VoiceBars = memo(function VoiceBars({
  bars,
  color,
}: {
  /**
   * Compared by identity in `memo`: a new array draws all bars again, even with equal levels.
   */
  bars: readonly number[];
  color: string;
}) {
  return (
    <LeftToRight style={styles.bars}>
      {bars.map((level, index) => (
        <View
          key={index}
          style={[
            styles.bar,
            { height: Math.max(QUIETEST, level * LOUDEST), backgroundColor: color },
          ]}
        />
      ))}
    </LeftToRight>
  );
});

export interface VoiceViewProps {
  waveform?: readonly number[] | null;
  mine: boolean;
  playing?: boolean;
  loading?: boolean;
  failed?: boolean;
  /** In seconds, as is `total`. */
  pos: number;
  total: number;
  onToggle: () => void;
}

/** The played share of the width, animated while the sound plays. */
function useProgress(playing: boolean, pos: number, total: number) {
  const share = useSharedValue(0);
  // What the previous step left behind, for the next one to compare with. It is a ref because
  // changing it needs no render.
  const last = useRef(AT_REST);
  useEffect(() => {
    // 'stand' puts the bars at a fixed share. 'run' goes to the end at an even pace in `step.ms`,
    // first jumping to `from` unless that is null, in which case it goes on from where the bars
    // are. Any other kind leaves a running animation alone.
    const { progress, step } = progressStep(last.current, steadyNow(), { playing, pos, total });
    last.current = progress;
    if (step.kind === 'stand') share.set(step.at);
    if (step.kind !== 'run') return;
    if (step.from !== null) share.set(step.from);
    share.set(
      withTiming(1, {
        duration: step.ms,
        easing: Easing.linear,
        reduceMotion: ReduceMotion.Never, // the motion shows the position
      }),
    );
  }, [playing, pos, total, share]);
  // Separate from the effect above, so that the animation is cancelled on unmounting and not at
  // each new position.
  useEffect(() => () => cancelAnimation(share), [share]);
  return share;
}

/** The view of a voice message, with or without a player. */
export function VoiceView({
  waveform,
  mine,
  playing = false,
  loading = false,
  failed = false,
  pos,
  total,
  onToggle,
}: VoiceViewProps) {
  const theme = useTheme();
  const share = useProgress(playing, pos, total);
  // The clipping frame moves left by the share not yet played, and its content moves right by the
  // same distance, so the bars stay still while the edge passes over them. At a share of 0.25 the
  // shifts are -135 and 135, which leaves the first 45 of 180 points coloured.
  const frame = useAnimatedStyle(() => ({
    transform: [{ translateX: -WIDTH * (1 - share.get()) }],
  }));
  const content = useAnimatedStyle(() => ({
    transform: [{ translateX: WIDTH * (1 - share.get()) }],
  }));
  const ground = mine ? theme.mine : theme.theirs;
  const played = legible(theme.accent, ground);
  const bars = barsOf(waveform);
  // A failure comes before playing, here and in the label, so the two always agree.
  const icon = failed ? 'alert' : playing ? 'pause' : 'play';
  const action = failed ? 'security.retry' : playing ? 'media.pause' : 'media.play';
  // Only a playing message shows its position; a paused one shows the whole length again.
  const shownTime = duration(playing ? pos : total);
  return (
    <View style={styles.row}>
      <Press
        onPress={onToggle}
        accessibilityLabel={commaList([t(action), t('chat.voiceMessage')])}
        accessibilityState={{ busy: loading }}
        hitSlop={2}
        style={[styles.button, { backgroundColor: underWhite(theme, theme.accent) }]}
      >
        {loading ? (
          <ActivityIndicator size="small" color={theme.accentInk} />
        ) : (
          <Icon name={icon} size={18} color={theme.accentInk} />
        )}
      </Press>
      <View style={styles.column}>
        <LeftToRight style={styles.wave}>
          <VoiceBars bars={bars} color={legible(theme.line, ground, OF_BARS)} />
          <Animated.View style={[styles.played, frame]}>
            <Animated.View style={content}>
              <VoiceBars bars={bars} color={played} />
            </Animated.View>
          </Animated.View>
        </LeftToRight>
        <Txt size={11.5} color={mine ? theme.mineInk : theme.ink2} style={styles.time}>
          {shownTime}
        </Txt>
      </View>
    </View>
  );
}

/**
 * The row's 230 is the button's 40, the gap of 10 and `WIDTH`; change them together.
 */
const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 10, width: 230 },
  button: {
    width: 40,
    height: 40,
    borderRadius: 12,
    alignItems: 'center',
    justifyContent: 'center',
  },
  column: { width: WIDTH },
  wave: { width: WIDTH, height: HEIGHT, overflow: 'hidden' },
  played: { ...StyleSheet.absoluteFill, overflow: 'hidden' },
  bars: { flexDirection: 'row', alignItems: 'center', width: WIDTH, height: HEIGHT, gap: 2 },
  bar: { flex: 1, borderRadius: 2 },
  time: { opacity: 0.8 },
});
