import { useRef } from 'react';
import {
  type NativeScrollEvent,
  type NativeSyntheticEvent,
  Platform,
  type ScrollView,
  TextInput,
  type View,
} from 'react-native';

interface Span {
  y: number;
  height: number;
}

const MARGIN = 20;

/** Returns where to scroll so that the field is clear of the edges; null if it already is. */
export function scrollToField(field: Span, seen: Span): number | null {
  const lowest = field.y + field.height + MARGIN - seen.height;
  if (lowest > seen.y) return Math.min(lowest, Math.max(0, field.y - MARGIN));
  return field.y < seen.y ? Math.max(0, field.y - MARGIN) : null;
}

/**
 * Props for a scroll view that shrinks when the keyboard opens: they keep the focused field in
 * sight. Browsers do this by themselves.
 */
export function useFieldInSight(isWanted: boolean) {
  const view = useRef<ScrollView>(null);
  const state = useRef({ scrolled: 0, isWriting: false });
  if (!isWanted || Platform.OS === 'web') return {};

  const reveal = () => {
    const field = state.current.isWriting ? TextInput.State.currentlyFocusedInput() : null;
    const body = view.current as (ScrollView & Pick<View, 'measureInWindow'>) | null;
    if (!field || !body) return;
    body.measureInWindow((_left, top, _width, height) =>
      field.measureInWindow((_x, y, _w, fieldHeight) => {
        const { scrolled } = state.current;
        const place = { y: y - top + scrolled, height: fieldHeight };
        const to = scrollToField(place, { y: scrolled, height });
        if (to !== null) body.scrollTo({ y: to });
      }),
    );
  };
  return {
    ref: view,
    scrollEventThrottle: 16,
    onLayout: reveal,
    onFocus: () => {
      state.current.isWriting = true;
      reveal();
    },
    onBlur: () => {
      state.current.isWriting = false;
    },
    onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
      state.current.scrolled = nativeEvent.contentOffset.y;
    },
  };
}
