import { useRef, useState } from 'react';
import type {
  LayoutChangeEvent,
  NativeScrollEvent,
  NativeSyntheticEvent,
  ScrollView,
} from 'react-native';
import { useInterfaceScale } from '../kit/look/theme';

/** Heights of about ten lines and of three, at the usual text size. */
const MOST = 230;
const LEAST = 66;
/** The paddings and the gap above the chat's card and below its lines. */
const AROUND = 58;
/** The page counts as scrolled to its end when no more than this is left. */
const NEAR = 30;

/**
 * Keeps the newest line of the chat in view until the user scrolls away. The chat stands below the
 * people in the room: its lines take the height that is left there. Where that is too little, the
 * page follows them.
 */
export function useChatInView() {
  const scale = useInterfaceScale();
  const page = useRef<ScrollView>(null);
  const place = useRef({ view: 0, content: 0, offset: 0, people: 0, heading: 0 });
  /** Undefined until the user scrolls or writes, or a new line comes. */
  const isFollowing = useRef<boolean>(undefined);
  const [linesHeight, setLinesHeight] = useState(MOST * scale);

  const follow = (isWanted = isFollowing.current) => {
    isFollowing.current = isWanted;
    if (isWanted) page.current?.scrollToEnd({ animated: false });
  };
  const measured = (change: Partial<typeof place.current>) => {
    const { view, people, heading } = Object.assign(place.current, change);
    const most = view - heading - AROUND;
    const free = most - people;
    if (view > 0) setLinesHeight(Math.min(free < LEAST * scale ? most : free, MOST * scale));
    follow();
  };

  return {
    linesHeight,
    /** For the page. */
    scrolling: {
      ref: page,
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
        measured({ view: layout.height }),
      onContentSizeChange: (_: number, content: number) => measured({ content }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const below = contentSize.height - contentOffset.y - layoutMeasurement.height;
        // A late event tells of a place that was the end before the page grew.
        if (below < NEAR || contentOffset.y < place.current.offset)
          isFollowing.current = below < NEAR;
        place.current.offset = contentOffset.y;
      },
      scrollEventThrottle: 50,
    },
    /** Heights of what stands above the lines: the people, and the heading of the chat's card. */
    above: (heights: { people: number } | { heading: number }) => measured(heights),
    /** A page whose chat is far below the people stays with them until the user goes there. */
    lineCame: (isOwn: boolean) => {
      const { view, content } = place.current;
      if (isOwn || (isFollowing.current ?? content < 2 * view)) follow(true);
    },
    writes: () => follow(true),
  };
}

export type ChatInView = ReturnType<typeof useChatInView>;
