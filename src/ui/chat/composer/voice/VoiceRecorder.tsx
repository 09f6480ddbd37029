/*
 * Shows a voice note while it is being recorded, with buttons to discard and to send it. The
 * recording runs outside React: mounting begins it, it pushes its states in through `show`, and
 * the buttons and the loss of screen focus only call methods of the handle kept in a ref. The
 * state here is thus a copy for drawing. Unmounting discards a note that wasn't taken.
 */
import { useEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, {
  FadeIn,
  useAnimatedStyle,
  useSharedValue,
  withRepeat,
  withTiming,
} from 'react-native-reanimated';
import { t } from '@/i18n';
import { commaList, duration } from '@/i18n/format';
import { focusInPage, Icon, LeftToRight, Press, Txt, useScreenFocus } from '../../../kit';
import { useTheme } from '../../../kit/look/theme';
import { useReducedMotion } from '../../../kit/motion/motion';
import { useFieldHeight } from '../TextField';
import { beginRecording, type Recording, type RecordingState, type VoiceNote } from './recording';

const FADE = FadeIn.duration(150);
const PULSE = { duration: 500 };
/**
 * Levels come about every 100 ms, so the bars cover roughly the last four seconds.
 */
const BARS_SHOWN = 40;
/**
 * The height of a bar at level 1, within the meter's 28. Level 0.5 gives 13; the lowest, 0.05,
 * would give 1.3 and is raised to 3.
 */
const LOUDEST = 26;

interface VoiceRecorderProps {
  /** Returns false if the note can't be sent now. It is then held here. */
  onDone: (note: VoiceNote) => boolean;
  /** Called when there will be no note. */
  onCancel: () => void;
}

/** Records as soon as it is mounted. */
export function VoiceRecorder(props: VoiceRecorderProps) {
  const theme = useTheme();
  const isStill = useReducedMotion();
  // Repeats the first state of the recording, which calls `show` only on a change.
  const [state, show] = useState<RecordingState>({ kind: 'starting', elapsed: 0, levels: [] });
  // The recording keeps the callbacks from its start, so they read the props through this ref.
  // Otherwise a finished note would go to the `onDone` of the first render.
  const latest = useRef(props);
  useEffect(() => {
    latest.current = props;
  });
  const recording = useRef<Recording>(undefined);
  useEffect(() => {
    const begun = beginRecording({
      show,
      take: (note) => latest.current.onDone(note),
      end: () => latest.current.onCancel(),
    });
    recording.current = begun;
    // `leave` doesn't call `end`, so unmounting never triggers `onCancel`. After a sent or
    // cancelled note it does nothing.
    return () => begun.leave();
  }, []);
  const isInFront = useScreenFocus();
  // Must stay below the effect that fills the ref: a recorder mounted out of focus then cancels at
  // once. Later, a recording under 800 ms is cancelled and a longer one held; coming back doesn't
  // resume it.
  useEffect(() => {
    if (!isInFront) recording.current?.rest(); // the note must not record a call or a voice room
  }, [isInFront]);

  const { kind, elapsed, levels } = state;
  const isListening = kind === 'recording';
  const send = useRef<View>(null);
  // Waits for this state because the send button is disabled while the microphone opens.
  useEffect(() => {
    if (isListening) focusInPage(send.current); // the button that began it is gone
  }, [isListening]);
  return (
    <Animated.View
      entering={isStill ? undefined : FADE}
      style={[styles.row, { minHeight: useFieldHeight() }]}
    >
      <Press
        accessibilityLabel={t('common.cancel')}
        onPress={() => recording.current?.cancel()}
        style={styles.tool}
      >
        <Icon name="trash" color={theme.danger} />
      </Press>
      <View
        role="timer"
        aria-label={commaList([t('deviceLink.recording'), duration(elapsed / 1000)])}
        style={[styles.panel, { backgroundColor: theme.surface2 }]}
      >
        <Dot isOn={isListening && !isStill} color={kind === 'held' ? theme.ink3 : theme.danger} />
        <Txt style={styles.time}>{duration(elapsed / 1000)}</Txt>
        <LeftToRight style={styles.meter}>
          {levels.slice(-BARS_SHOWN).map((level, index) => (
            <View
              key={index}
              style={[
                styles.bar,
                { height: Math.max(3, level * LOUDEST), backgroundColor: theme.accent },
              ]}
            />
          ))}
        </LeftToRight>
      </View>
      <Press
        ref={send}
        accessibilityLabel={t('privateRequests.sendMessage')}
        disabled={kind === 'starting' || kind === 'stopping'}
        onPress={() => recording.current?.finish()}
        style={[styles.send, { backgroundColor: theme.send }]}
      >
        <Icon name="send" color="#fff" />
      </Press>
    </Animated.View>
  );
}

/**
 * Fades to 0.2 and back, half a second each way, for as long as `isOn` holds. Setting 1 ends the
 * loop, so a held note or reduced motion shows a steady dot.
 */
function Dot({ isOn, color }: { isOn: boolean; color: string }) {
  const opacity = useSharedValue(1);
  useEffect(() => {
    opacity.set(isOn ? withRepeat(withTiming(0.2, PULSE), -1, true) : 1);
  }, [isOn, opacity]);
  const pulsing = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return <Animated.View style={[styles.dot, { backgroundColor: color }, pulsing]} />;
}

const styles = StyleSheet.create({
  row: { flexDirection: 'row', alignItems: 'center', gap: 4 },
  tool: { width: 44, height: 48, alignItems: 'center', justifyContent: 'center' },
  panel: {
    flex: 1,
    minWidth: 0,
    minHeight: 40,
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    borderRadius: 20,
    paddingHorizontal: 12,
  },
  dot: { width: 10, height: 10, borderRadius: 5 },
  time: { fontVariant: ['tabular-nums'] },
  // The newest level is at the right, in every language.
  meter: {
    flex: 1,
    minWidth: 0,
    height: 28,
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    gap: 2,
    overflow: 'hidden',
  },
  bar: { width: 3, borderRadius: 1.5 },
  send: {
    width: 48,
    height: 48,
    borderRadius: 24,
    alignItems: 'center',
    justifyContent: 'center',
  },
});
