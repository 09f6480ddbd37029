/*
 * Gathers three measurements, which may arrive in any order, and scrolls when the last one is
 * there. They are kept in refs, so measuring causes no render.
 */
import { useRef } from 'react';
import type { LayoutChangeEvent, ScrollView } from 'react-native';

/** Scrolls the chosen item to the middle of its strip, once, when everything is measured. */
export function useChosenInSight() {
  const ref = useRef<ScrollView>(null);
  const measures = useRef<{ chosen?: number; viewport?: number; content?: number }>({});
  const isDone = useRef(false);
  const measured = (news: typeof measures.current) => {
    const { chosen, viewport, content } = Object.assign(measures.current, news);
    if (isDone.current || chosen === undefined || viewport === undefined || content === undefined)
      return;
    isDone.current = true;
    // For content of 1000, a viewport of 300 and a chosen centre at 500, this is min(700, 350) =
    // 350. A centre at 950 stops at the end, 700. Content narrower than the viewport gives a
    // negative number, raised to 0 below.
    const x = Math.min(content - viewport, chosen - viewport / 2);
    ref.current?.scrollTo({ x: Math.max(0, x), animated: false });
  };
  return {
    /** For the `ChipStrip`. */
    strip: {
      ref,
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
        measured({ viewport: layout.width }),
      onContentSizeChange: (width: number) => measured({ content: width }),
    },
    /** For the chosen item. */
    onChosenLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
      measured({ chosen: layout.x + layout.width / 2 }),
  };
}
