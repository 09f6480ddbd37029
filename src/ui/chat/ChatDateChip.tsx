/*
 * Shows a day's label over the timeline, fading it in on `reveal` and out about a second after the
 * last one. The parent drives it through `ref` instead of props, so calls made while scrolling
 * don't render the parent. Just the label is React state; the flags and the deadline are in a ref,
 * and the opacity is a shared value.
 */
import { type Ref, useEffect, useImperativeHandle, useRef, useState } from 'react';
import { StyleSheet } from 'react-native';
import Animated, { useAnimatedStyle, useSharedValue, withTiming } from 'react-native-reanimated';
import { dayLabel } from '@/i18n/format';
import { steadyNow } from '@/platform/time';
import { Glass, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';

const FADE = { duration: 150 };
const STAYS_MS = 1_000;

export interface ChatDateHandle {
  /** `day` is the day's number, `ts` any time within it. */
  reveal: (day: number, ts: number) => void;
  hide: (immediate?: boolean) => void;
}

/** The date of the topmost messages, shown while the user scrolls. */
export function ChatDateChip({ ref, top = 8 }: { ref: Ref<ChatDateHandle>; top?: number }) {
  const theme = useTheme();
  const [label, setLabel] = useState('');
  const opacity = useSharedValue(0);
  // `isVisible` turns false as soon as a fade-out starts. `isAway` turns true only after an
  // immediate hide, so a chip that is still fading can be removed at once.
  const chip = useRef({ day: -1, isVisible: false, isAway: true, until: 0 });
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(() => () => clearTimeout(timer.current), []);

  useImperativeHandle(ref, () => {
    const fade = () => {
      chip.current.isVisible = false;
      opacity.set(withTiming(0, FADE));
    };
    // Waits for whatever time later calls of `reveal` have added. Revealed at 0 and again at 700
    // ms, the timer fires at 1000, finds 700 left, and the fade starts at 1700.
    const check = () => {
      const left = chip.current.until - steadyNow();
      if (left > 0) timer.current = setTimeout(check, left);
      else if (!chip.current.isAway) fade();
    };
    return {
      reveal(day, ts) {
        if (day !== chip.current.day) setLabel(dayLabel(ts));
        Object.assign(chip.current, { day, until: steadyNow() + STAYS_MS });
        // The running timer will find the new deadline by itself.
        if (chip.current.isVisible) return;
        Object.assign(chip.current, { isVisible: true, isAway: false });
        opacity.set(withTiming(1, FADE));
        clearTimeout(timer.current);
        timer.current = setTimeout(check, STAYS_MS);
      },
      hide(immediate = false) {
        if (chip.current.isAway) return;
        clearTimeout(timer.current);
        fade();
        chip.current.isAway = immediate;
        // Must come after `fade()`: setting the plain value cancels the animation just started.
        if (immediate) opacity.set(0);
      },
    };
  }, [opacity]);

  const shown = useAnimatedStyle(() => ({ opacity: opacity.get() }));
  return (
    <Animated.View
      style={[styles.place, { top }, shown]}
      aria-hidden
      importantForAccessibility="no-hide-descendants"
    >
      <Glass radius={12} style={styles.chip}>
        <Txt w="bold" size={12} color={theme.ink2} center>
          {label}
        </Txt>
      </Glass>
    </Animated.View>
  );
}

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
  chip: { paddingHorizontal: 10, paddingVertical: 3 },
});
