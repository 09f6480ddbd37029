/*
 * Provides two loading indicators for a chat's history: a small labelled spinner, and a
 * placeholder that fills its parent with pale bubbles and has the same spinner at the top. Both
 * take their role and label from one helper, so screen readers announce them alike.
 */
import { ActivityIndicator, StyleSheet, View } from 'react-native';
import Animated, { FadeIn } from 'react-native-reanimated';
import { t } from '@/i18n';
import { columns, LeftToRight } from '../kit';
import { useTheme } from '../kit/look/theme';

/** Width as a share of the row, lines of text, and whether it looks like the user's own. */
const BUBBLES = [
  [0.52, 1, false],
  [0.68, 2, false],
  [0.44, 1, true],
  [0.6, 3, false],
  [0.36, 1, false],
  [0.58, 2, true],
  [0.48, 1, false],
  [0.64, 2, false],
] as const;

/** Most histories load faster than this delay; the skeleton would only flash. */
const APPEAR = FadeIn.duration(150).delay(250);

/**
 * A function, so that the label is translated at each render and not once when the module loads.
 */
const loading = () => ({ role: 'progressbar' as const, 'aria-label': t('chat.loadingHistory') });

/**
 * Has no label of its own: both users put the role and label on the view around it.
 */
function SpinnerPill() {
  const { surface, line, accent } = useTheme();
  return (
    <View style={[styles.pill, { backgroundColor: surface, borderColor: line }]}>
      <ActivityIndicator size="small" color={accent} />
    </View>
  );
}

/** A spinner with a label for screen readers. */
export const HistorySpinner = () => (
  <View {...loading()}>
    <SpinnerPill />
  </View>
);

/** Placeholder until the first messages are loaded. */
export function ChatSkeleton() {
  const theme = useTheme();
  // The widths are also the keys, so no two entries of `BUBBLES` may share one. An entry of [0.6,
  // 3, false] becomes 60% wide and 20 + 20 * 3 = 80 high.
  return (
    <Animated.View entering={APPEAR} style={styles.skeleton} {...loading()}>
      <LeftToRight style={[styles.bubbles, columns.text]}>
        {BUBBLES.map(([width, lines, mine]) => (
          <View
            key={width}
            style={[
              styles.bubble,
              {
                width: `${width * 100}%`,
                height: 20 + 20 * lines,
                alignSelf: mine ? 'flex-end' : 'flex-start',
                backgroundColor: mine ? theme.mine : theme.surface,
                borderColor: theme.line,
              },
            ]}
          />
        ))}
      </LeftToRight>
      <View style={styles.spinner}>
        <SpinnerPill />
      </View>
    </Animated.View>
  );
}

/**
 * The bubbles stand at the bottom and don't shrink. With gaps and padding they need 420 + 56 + 12
 * = 488; in a lower space the upper ones are cut off. `pointerEvents: 'none'` keeps the
 * placeholder from catching touches.
 */
const styles = StyleSheet.create({
  pill: {
    width: 34,
    height: 34,
    borderRadius: 17,
    borderWidth: StyleSheet.hairlineWidth,
    alignItems: 'center',
    justifyContent: 'center',
  },
  skeleton: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  bubbles: {
    flex: 1,
    justifyContent: 'flex-end',
    gap: 8,
    paddingHorizontal: 10,
    paddingBottom: 12,
  },
  bubble: { borderRadius: 14, borderWidth: StyleSheet.hairlineWidth, opacity: 0.55, flexShrink: 0 },
  spinner: { position: 'absolute', top: 12, left: 0, right: 0, alignItems: 'center' },
});
