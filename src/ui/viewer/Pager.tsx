import {
  type ReactNode,
  type Ref,
  useImperativeHandle,
  useLayoutEffect,
  useRef,
  useState,
} from 'react';
import { Platform, ScrollView, StyleSheet, View, type ViewStyle } from 'react-native';
import { isRTL } from '@/i18n';
import type { PageSize } from './photo-hand';

export interface PagerHandle {
  /** Turns that many pages on, or back. */
  turn(by: number): void;
}

interface PagerProps {
  ref?: Ref<PagerHandle>;
  keys: readonly string[];
  current: number;
  onPage: (index: number) => void;
  isLocked: boolean;
  size: PageSize;
  /** Draws what is on a page; asked only for the one in front and its neighbours. */
  draw: (index: number) => ReactNode;
}

/** Share of a page that must be visible for it to count as the one in front. */
const IN_FRONT = 0.6;

/** Pages side by side, each as large as the window, in the order of reading. */
export function Pager({ ref, keys, current, onPage, isLocked, size, draw }: PagerProps) {
  const { width, height } = size;
  const scroller = useRef<ScrollView>(null);
  /** False while the list scrolls to its first page. What it reports until then is ignored. */
  const [isSettled, setSettled] = useState(keys.length === 1);

  // Counted from the left edge in every language.
  const offsetOf = (index: number) => (isRTL ? keys.length - 1 - index : index) * width;
  const show = (index: number, animated: boolean) =>
    scroller.current?.scrollTo({ x: offsetOf(index), y: 0, animated });

  const front = useRef(current);
  useLayoutEffect(() => {
    front.current = current;
  });

  const settledWidth = useRef(0);
  const settle = () => {
    if (settledWidth.current === width) return;
    settledWidth.current = width;
    show(front.current, false);
    requestAnimationFrame(() =>
      requestAnimationFrame(() => {
        show(front.current, false);
        setSettled(true);
      }),
    );
  };
  useLayoutEffect(() => {
    if (Platform.OS === 'web') settle(); // before the first page is painted
  });

  useImperativeHandle(ref, () => ({
    turn(by) {
      const next = current + by;
      if (isLocked || next < 0 || next >= keys.length) return;
      if (isSettled) show(next, true);
      // The list is still scrolling to its first page, and goes to this one instead.
      else onPage(next);
    },
  }));

  return (
    <ScrollView
      ref={scroller}
      horizontal
      pagingEnabled={!SNAPS}
      scrollEnabled={!isLocked}
      showsHorizontalScrollIndicator={false}
      contentOffset={{ x: offsetOf(current), y: 0 }}
      scrollEventThrottle={16}
      onContentSizeChange={(content) => {
        if (content >= width * keys.length - 1) settle();
      }}
      onScroll={({ nativeEvent }) => {
        if (!isSettled) return;
        const at = nativeEvent.contentOffset.x / width;
        const nearest = Math.round(at);
        if (1 - Math.abs(at - nearest) < IN_FRONT) return;
        const index = isRTL ? keys.length - 1 - nearest : nearest;
        if (index !== current && index in keys) onPage(index);
      }}
      style={[StyleSheet.absoluteFill, SNAPS?.pages]}
    >
      {keys.map((key, index) => (
        <View key={key} {...(index !== current && BESIDE)} style={[{ width, height }, SNAPS?.page]}>
          {(index === current || (isSettled && Math.abs(index - current) === 1)) && draw(index)}
        </View>
      ))}
    </ScrollView>
  );
}

/** Hides a page from keyboards and screen readers. */
const BESIDE = { 'aria-hidden': true, inert: true } as const;

/** For browsers, in which a quick swipe would turn several pages at once. */
const SNAPS = Platform.select({
  web: {
    pages: { scrollSnapType: 'x mandatory' } as ViewStyle,
    page: { scrollSnapAlign: 'start', scrollSnapStop: 'always' } as ViewStyle,
  },
});
