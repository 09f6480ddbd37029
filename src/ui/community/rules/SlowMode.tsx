/*
 * Draws the waiting times as a row of stops on a line, filled up to the one in force, and reports
 * the stop that is pressed. It keeps no value of its own: the parent passes the seconds in and
 * says which stop is being saved. The stops and their texts come from the durations module, so a
 * new step there appears here too.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { ChipStrip, legible, Press, Txt, useChosenInSight } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { slowLabel, slowLong, slowSteps } from './durations';

interface SlowModeProps {
  /** In seconds. */
  value: number;
  onChange: (seconds: number) => void;
  /**
   * Asked for each stop while drawing. A stop being saved is dimmed but can still be pressed.
   */
  isSaving: (seconds: number) => boolean;
}

/** Sets how long members wait between two messages, from none to a day. */
export function SlowMode({ value, onChange, isSaving }: SlowModeProps) {
  const theme = useTheme();
  // The strip can be wider than the screen. The chosen stop alone reports its layout, which the
  // hook needs to keep it in sight.
  const { strip, onChosenLayout } = useChosenInSight();
  // A value between the steps, such as 45, has no stop of its own. Then nothing is chosen or
  // filled, rather than suggesting a nearby step.
  const isStep = slowSteps.includes(value);
  const colour = (isReached: boolean) => (isReached ? theme.accent : theme.line);
  return (
    <ChipStrip
      {...strip}
      accessibilityRole="radiogroup"
      accessibilityLabel={t('chat.audit.slowModeId')}
      fadeColor={theme.surface}
      style={{ backgroundColor: theme.surface }}
      contentContainerStyle={styles.strip}
    >
      {slowSteps.map((seconds, index) => {
        const isChosen = seconds === value;
        // With 30 in force, the stops 0, 5, 10 and 30 are reached. The left half of the line uses
        // this, but the right half needs seconds < value, so the fill ends at the dot of 30. The
        // outer halves of the first and last stops get no colour.
        const isReached = isStep && seconds <= value;
        return (
          <Press
            key={seconds}
            haptic={false}
            accessibilityRole="radio"
            accessibilityLabel={slowLong(seconds)}
            accessibilityState={{ checked: isChosen }}
            onPress={() => onChange(seconds)}
            onLayout={isChosen ? onChosenLayout : undefined}
            style={[styles.stop, isSaving(seconds) && styles.saving]}
          >
            <View style={styles.track}>
              <View style={[styles.line, index > 0 && { backgroundColor: colour(isReached) }]} />
              <View
                style={[
                  isChosen ? styles.chosen : styles.dot,
                  { backgroundColor: isReached ? theme.accent : theme.ink3 },
                ]}
              />
              <View
                style={[
                  styles.line,
                  index < slowSteps.length - 1 && {
                    backgroundColor: colour(isStep && seconds < value),
                  },
                ]}
              />
            </View>
            <Txt
              size={12.5}
              w={isChosen ? 'bold' : 'regular'}
              color={isChosen ? legible(theme.accent, theme.surface) : theme.ink2}
              numberOfLines={1}
              style={styles.label}
            >
              {slowLabel(seconds)}
            </Txt>
          </Press>
        );
      })}
    </ChipStrip>
  );
}

/**
 * The strip has no gap, so the right half of one stop's line meets the left half of the next and
 * they look like one line.
 */
const styles = StyleSheet.create({
  strip: { gap: 0, paddingHorizontal: 8, paddingVertical: 8 },
  stop: { minWidth: 52, minHeight: 54, justifyContent: 'center', gap: 6, borderRadius: 10 },
  saving: { opacity: 0.45 },
  track: { height: 16, flexDirection: 'row', alignItems: 'center', alignSelf: 'stretch' },
  line: { flex: 1, height: 2 },
  dot: { width: 6, height: 6, borderRadius: 3 },
  chosen: { width: 14, height: 14, borderRadius: 7 },
  label: { alignSelf: 'center', paddingHorizontal: 6 },
});
