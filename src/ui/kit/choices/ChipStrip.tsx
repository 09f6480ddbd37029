/*
 * Shows chips in a sideways scrolling row and fades the edges behind which more are hidden.
 * Layout, content size and scroll events each report measures, which are merged in a ref;
 * hiddenEdges turns them into two flags, and only a change of these flags renders the strip again.
 * Offsets are counted from the side where reading starts, so right-to-left languages are converted
 * on the way in.
 */
import { LinearGradient } from 'expo-linear-gradient';
import { type Ref, useRef, useState } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  ScrollView,
  type ScrollViewProps,
  StyleSheet,
  View,
} from 'react-native';
import { isRTL } from '@/i18n';
import { walkedByArrows } from '../focus/arrow-keys';
import { useTheme } from '../look/theme';
import { turnedByWheel } from './wheel';

interface Measures {
  viewport: number;
  content: number;
  /** The distance scrolled from the side where reading starts. */
  offset: number;
}

/** Tells at which edges chips are hidden. */
export function hiddenEdges({ viewport, content, offset }: Measures) {
  const most = Math.max(0, content - viewport);
  // With a viewport of 300, content of 500 and offset 0, `most` is 200: the start is clear and the
  // end hides chips. Clamping ignores bouncing past an edge, and the 1 absorbs fractions. Before
  // the first layout the viewport is 0 and both are false.
  return {
    start: viewport > 0 && Math.min(most, offset) > 1,
    end: viewport > 0 && most - Math.max(0, offset) > 1,
  };
}

export interface ChipStripProps extends ScrollViewProps {
  ref?: Ref<ScrollView>;
  /** The colour behind the strip, into which the chips fade. */
  fadeColor?: string;
}

/** Browsers don't scroll to a half hidden chip when keys move the focus to it. */
const shownWhole: object =
  Platform.OS === 'web'
    ? {
        onFocus: ({ target }: FocusEvent) => {
          const chip = target as HTMLElement;
          // Focus by a click or tap must not make the strip jump, only focus the browser shows as
          // by keys.
          if (!chip.matches(':focus-visible')) return;
          chip.scrollIntoView({ block: 'nearest', inline: 'nearest' });
        },
      }
    : {};

/** Chips in one row that scrolls sideways. */
export function ChipStrip({
  children,
  style,
  contentContainerStyle,
  fadeColor,
  onLayout,
  onContentSizeChange,
  onScroll,
  ...rest
}: ChipStripProps) {
  const theme = useTheme();
  const measures = useRef<Measures>({ viewport: 0, content: 0, offset: 0 });
  const [hidden, setHidden] = useState({ start: false, end: false });

  const measured = (news: Partial<Measures>) => {
    // Each event may know just one measure; the others keep their last value.
    measures.current = { ...measures.current, ...news };
    const { start, end } = hiddenEdges(measures.current);
    // Returning the old object lets React skip the render, which matters as this runs all through
    // a scroll.
    setHidden((old) => (old.start === start && old.end === end ? old : { start, end }));
  };
  const scrolled = (event: NativeSyntheticEvent<NativeScrollEvent>) => {
    const { contentOffset, contentSize, layoutMeasurement } = event.nativeEvent;
    const most = Math.max(0, contentSize.width - layoutMeasurement.width);
    // If `most` is 200, an x of 150 becomes an offset of 50 from right to left, and stays 150
    // otherwise.
    const x = isRTL ? most - contentOffset.x : contentOffset.x;
    measured({
      viewport: layoutMeasurement.width,
      content: contentSize.width,
      offset: Math.min(most, Math.max(0, x)),
    });
    onScroll?.(event);
  };

  const colour = fadeColor ?? theme.bg;
  return (
    <View
      ref={Platform.OS === 'web' ? turnedByWheel : undefined}
      {...walkedByArrows}
      style={[styles.strip, style]}
    >
      <ScrollView
        horizontal
        showsHorizontalScrollIndicator={false}
        showsVerticalScrollIndicator={false}
        alwaysBounceHorizontal={false}
        removeClippedSubviews={false}
        keyboardShouldPersistTaps="handled"
        scrollEventThrottle={16}
        {...shownWhole}
        {...rest}
        onLayout={(event) => {
          // These handlers stand after the spread of the rest and call the caller's own, so that
          // measuring can't be switched off from outside.
          measured({ viewport: event.nativeEvent.layout.width });
          onLayout?.(event);
        }}
        onContentSizeChange={(width, height) => {
          measured({ content: width });
          onContentSizeChange?.(width, height);
        }}
        onScroll={scrolled}
        contentContainerStyle={[styles.chips, contentContainerStyle]}
      >
        {children}
      </ScrollView>
      {hidden.start && <OverflowFade edge="start" color={colour} />}
      {hidden.end && <OverflowFade edge="end" color={colour} />}
    </View>
  );
}

/** The colour from opaque to transparent, in one notation, as the gradient needs. */
function faded(colour: string): [string, string, string] {
  const hex = /^#[0-9a-f]{6}$/i.test(colour);
  // The two added hex digits are the opacity, which fits only the six-digit form. Other notations,
  // #abc too, stay solid up to the middle stop.
  return hex ? [`${colour}f2`, `${colour}59`, `${colour}00`] : [colour, colour, 'transparent'];
}

function OverflowFade({ edge, color }: { edge: 'start' | 'end'; color: string }) {
  // Gradients run from left to right in every language.
  const fromLeft = (edge === 'start') !== isRTL;
  // The start edge is on the left unless the language runs from right to left, where both edges
  // swap.
  return (
    <LinearGradient
      aria-hidden
      colors={faded(color)}
      locations={[0, 0.55, 1]}
      start={{ x: fromLeft ? 0 : 1, y: 0 }}
      end={{ x: fromLeft ? 1 : 0, y: 0 }}
      style={[styles.fade, edge === 'start' ? { start: 0 } : { end: 0 }]}
    />
  );
}

const styles = StyleSheet.create({
  strip: { flexGrow: 0, flexShrink: 0 },
  chips: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 8,
    paddingHorizontal: 16,
    paddingVertical: 6,
  },
  fade: { position: 'absolute', top: 0, bottom: 0, width: 23, pointerEvents: 'none' },
});
