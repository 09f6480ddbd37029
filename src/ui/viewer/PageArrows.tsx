/*
 * Draws round back and next buttons over the viewer, and nothing where there is no mouse. A press
 * only calls `turn` with -1 or 1; the caller moves the page and passes the new `current`.
 */
import { StyleSheet, type ViewStyle } from 'react-native';
import Animated, { type AnimatedStyle } from 'react-native-reanimated';
import { t } from '@/i18n';
import { hasMouse } from '@/platform/page';
import { Icon, Press } from '../kit';

interface PageArrowsProps {
  /**
   * Counted from 0. With a `total` of 3, page 0 has only the next arrow and page 2 only the back
   * arrow; a single page has neither.
   */
  current: number;
  total: number;
  turn: (by: number) => void;
  style: AnimatedStyle<ViewStyle>;
}

/** For a mouse, which can't swipe. */
export function PageArrows({ current, total, turn, style }: PageArrowsProps) {
  if (!hasMouse()) return null;
  return (
    <>
      {current > 0 && (
        <Animated.View style={[styles.arrow, styles.back, style]}>
          <Press
            accessibilityLabel={t('storage.previous')}
            onPress={() => turn(-1)}
            style={styles.press}
          >
            <Icon name="back" color="#fff" />
          </Press>
        </Animated.View>
      )}
      {current < total - 1 && (
        <Animated.View style={[styles.arrow, styles.on, style]}>
          <Press
            accessibilityLabel={t('storage.next')}
            onPress={() => turn(1)}
            style={styles.press}
          >
            <Icon name="next" color="#fff" />
          </Press>
        </Animated.View>
      )}
    </>
  );
}

/**
 * Half of it, 22, serves both as the negative top margin that centres the button on the 50% line
 * and as the radius that makes it a circle.
 */
const SIDE = 44;
const styles = StyleSheet.create({
  arrow: {
    position: 'absolute',
    top: '50%',
    marginTop: -SIDE / 2,
    borderRadius: SIDE / 2,
    backgroundColor: 'rgba(0,0,0,0.45)',
  },
  back: { start: 12 },
  on: { end: 12 },
  press: { width: SIDE, height: SIDE, alignItems: 'center', justifyContent: 'center' },
});
