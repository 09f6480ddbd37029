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
/** Sum of the paddings and gaps above and below the chat's lines. */
const AROUND = 58;
/** The page counts as scrolled to its end if less than this is below the view. */
const NEAR = 30;

/**
 * Keeps the chat's newest line in view until the user scrolls away. The chat is at the end of the
 * page, below the people: its lines get the height that is left there. If that is too little, the
 * page scrolls to them.
 */
export function useChatInView() {
  const scale = useInterfaceScale();
  const page = useRef<ScrollView>(null);
  const sizes = useRef({ view: 0, content: 0, people: 0, heading: 0 });
  const offset = useRef(0);
  /** Undefined until the user scrolls or writes, or a new line arrives. */
  const isFollowing = useRef<boolean>(undefined);
  const [linesHeight, setLinesHeight] = useState(MOST * scale);

  const toEnd = () => {
    if (isFollowing.current) page.current?.scrollToEnd({ animated: false });
  };
  const follow = () => {
    isFollowing.current = true;
    toEnd();
  };
  const measured = (change: Partial<typeof sizes.current>) => {
    const { view, people, heading } = Object.assign(sizes.current, change);
    const most = view - heading - AROUND;
    const free = most - people;
    if (view > 0) setLinesHeight(Math.min(free < LEAST * scale ? most : free, MOST * scale));
    toEnd();
  };

  return {
    linesHeight,
    pageProps: {
      ref: page,
      onLayout: ({ nativeEvent: { layout } }: LayoutChangeEvent) =>
        measured({ view: layout.height }),
      onContentSizeChange: (_: number, content: number) => measured({ content }),
      onScroll: ({ nativeEvent }: NativeSyntheticEvent<NativeScrollEvent>) => {
        const { contentOffset, contentSize, layoutMeasurement } = nativeEvent;
        const isNear = contentSize.height - contentOffset.y - layoutMeasurement.height < NEAR;
        // The event of `toEnd` may come after the page has grown: only scrolling up ends the following.
        if (isNear || contentOffset.y < offset.current) isFollowing.current = isNear;
        offset.current = contentOffset.y;
      },
      scrollEventThrottle: 50,
    },
    /** `heading`: the part of the chat's card above its lines. */
    measured: (heights: { people: number } | { heading: number }) => measured(heights),
    /** If the chat is more than a screen away, a line of somebody else doesn't scroll the page. */
    showNewLine: (isOwn: boolean) => {
      const { view, content } = sizes.current;
      if (isOwn || (isFollowing.current ?? content < 2 * view)) follow();
    },
    showChat: follow,
  };
}

export type ChatInView = ReturnType<typeof useChatInView>;
