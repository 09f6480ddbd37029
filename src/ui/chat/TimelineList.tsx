import {
  type ReactElement,
  type Ref,
  useEffect,
  useImperativeHandle,
  useRef,
  useState,
} from 'react';
import { type NativeScrollEvent, type NativeSyntheticEvent, Platform } from 'react-native';
import { LongList, type LongListRef, useReducedMotion, useScreenFocus } from '../kit';
import { PullContext } from '../message/swipe-rules';
import { createSketches, SketchesContext } from './sketches';
import { rowKey, rowType, type TimelineRow } from './timeline-rows';
import { NEAR_NEWEST, usePull } from './use-pull';
import { useReach } from './use-reach';

/** A row counts as seen when a tenth of it is on screen for so long, or when it fills a tenth of the screen. */
const SEEN_PERCENT = 10;
const SEEN_MS = 100;
const SEEN = [
  { id: 'row', itemVisiblePercentThreshold: SEEN_PERCENT, minimumViewTime: SEEN_MS },
  { id: 'screen', viewAreaCoveragePercentThreshold: SEEN_PERCENT, minimumViewTime: SEEN_MS },
];

/** A wheel tells no end: its gesture is over when the list has been still for so long. */
const QUIET_MS = 160;

/** On its way to a new row, the list must arrive: stopped halfway, a short chat ends below the screen. */
const FOLLOW_MS = 500;

const JUMP_PLACE = 0.2;

/** In shares of the visible height: so near to an end, the next page is asked for. */
const NEAR_START = 0.3;
const NEAR_END = 0.4;

/** The list reports an end once. A page that failed then is asked for again, as long as the reader waits there. */
const ASK_AGAIN_MS = 3_000;

// Each of these settings closes a fault that was seen: try full windows, short chats and the last page after any change.
const KEEP = { data: true, size: true };
const ON = { dataChange: true, itemLayout: true, layout: true, footerLayout: true };
const SMOOTH = { animated: true, on: ON };
const AT_ONCE = { animated: false, on: ON };
const FILL = { flex: 1 };

/** For a list that has opened at its end. Without a place it would go back to where it first stood, and stay there. */
const OPENED = { index: 0, viewOffset: 0 };

/** What the rest of the chat may ask of the list. */
export interface TimelineListHandle {
  /** The first and the last row in view. */
  range: () => [first: number, last: number];
  /** Where a row begins, from the top of the list's own area; undefined while it isn't laid out. */
  topOf: (index: number) => number | undefined;
  /** The rows that count as seen if they stay. */
  rowsInView: () => TimelineRow[];
  /** The height of this row and all below it. */
  heightFrom: (index: number) => number;
  /** How much there is below what is in view, and how much is in view. */
  extent: () => { below: number; height: number };
  /** Settles when the row is there. */
  scrollToRow: (index: number, animated: boolean) => Promise<void>;
  scrollToEnd: (animated: boolean) => void;
  /** Nothing moves: a message is being pulled aside. */
  isHeld: () => boolean;
}

export interface ListEvents {
  /** Rows came into view and stayed. */
  onSeen: () => void;
  onScroll: (event: NativeSyntheticEvent<NativeScrollEvent>) => void;
  beginDrag: () => void;
  endDrag: () => void;
  beginMomentum: () => void;
  endMomentum: () => void;
}

export interface TimelineListProps extends Partial<ListEvents> {
  ref: Ref<TimelineListHandle>;
  rows: readonly TimelineRow[];
  drawRow: (row: TimelineRow) => ReactElement;
  /** Read once: the row to open at, and its distance from the top. */
  start: number | undefined;
  startOffset: number;
  fromEnd: boolean;
  follows: boolean;
  /** Few rows stand at the bottom, not at the top. */
  isWhole: boolean;
  paddingTop: number;
  paddingBottom: number;
  header?: ReactElement;
  scrollEnabled: boolean;
  /** The rows stand where they should. */
  onReady: () => void;
  onNearStart?: () => void;
  onNearEnd?: () => void;
}

/** The scrolling list of a timeline. Nobody else knows which list it is. */
export function TimelineList(props: TimelineListProps) {
  const { ref, rows, drawRow, follows, fromEnd, paddingTop, paddingBottom, onReady } = props;
  const isReduced = useReducedMotion();
  const list = useRef<LongListRef>(null);
  const [reach, growReach] = useReach(rows);
  const headerSize = useRef(0);
  const [start] = useState(
    props.start === undefined ? undefined : { index: props.start, viewOffset: props.startOffset },
  );
  // Left on, opening at the end goes on pulling there whenever rows arrive.
  const [isOpened, setOpened] = useState(false);
  // One frame after the last newer page, or the list leaps over it.
  const [isFollowing, setFollowing] = useState(follows);
  useEffect(() => {
    if (!follows) {
      const timer = setTimeout(() => setFollowing(false), FOLLOW_MS);
      return () => clearTimeout(timer);
    }
    const frame = requestAnimationFrame(() => setFollowing(true));
    return () => cancelAnimationFrame(frame);
  }, [follows]);
  // A list that follows its end would pull the reader back there while the first rows further up are measured.
  const [isInHand, setInHand] = useState(false);
  const pull = usePull(list, follows, setInHand);
  // Moves only for rows at the end: older ones above a short chat would set it moving as well. Behind another screen
  // the page forgets where the list stands: whoever comes back would see it run there from its first row.
  const end = rows.at(-1)?.key;
  const isInFront = useScreenFocus();
  const [was, setWas] = useState({ rows, end, hasGrown: false });
  if (was.rows !== rows) setWas({ rows, end, hasGrown: isInFront && end !== was.end });

  useImperativeHandle(ref, () => {
    const state = () => list.current!.getState();
    const topIn = (now: ReturnType<typeof state>, index: number) =>
      now.sizeAtIndex(index) > 0
        ? now.positionAtIndex(index) + paddingTop + headerSize.current - now.scroll
        : undefined;
    return {
      range: () => [state().start, state().end],
      topOf: (index) => topIn(state(), index),
      rowsInView: () => {
        const now = state();
        const { start: first, end: last, scrollLength } = now;
        return (now.data as readonly TimelineRow[]).slice(first, last + 1).filter((_, place) => {
          const top = topIn(now, first + place);
          if (top === undefined) return false;
          const size = now.sizeAtIndex(first + place);
          const shown = Math.min(top + size, scrollLength) - Math.max(top, 0);
          return shown >= (Math.min(size, scrollLength) * SEEN_PERCENT) / 100;
        });
      },
      heightFrom: (index) => {
        const { contentLength, positionAtIndex } = state();
        return (
          contentLength - paddingBottom - headerSize.current - paddingTop - positionAtIndex(index)
        );
      },
      extent: () => {
        const { distanceFromEnd, scrollLength } = state();
        return { below: Math.max(0, distanceFromEnd), height: scrollLength };
      },
      scrollToRow: async (index, isSmooth) => {
        const animated = isSmooth && !isReduced;
        await list.current?.scrollToIndex({ index, animated, viewPosition: JUMP_PLACE });
      },
      scrollToEnd: (isSmooth) =>
        void (pull.isOn() || list.current?.scrollToEnd({ animated: isSmooth && !isReduced })),
      isHeld: pull.isOn,
    };
  }, [isReduced, paddingBottom, paddingTop, pull]);
  const { onNearStart, onNearEnd } = props;
  useEffect(() => {
    const timer = setInterval(() => {
      const { scroll, scrollLength, distanceFromEnd } = list.current!.getState();
      if (scroll < NEAR_START * scrollLength) onNearStart?.();
      if (distanceFromEnd < NEAR_END * scrollLength) onNearEnd?.();
    }, ASK_AGAIN_MS);
    return () => clearInterval(timer);
  }, [onNearStart, onNearEnd]);

  const [sketches] = useState(createSketches);
  const keysInView = () => {
    const { data, start: first, end: last } = list.current!.getState();
    return (data as readonly TimelineRow[]).slice(first, last + 1).map(rowKey);
  };
  const quiet = useRef<ReturnType<typeof setTimeout>>(undefined);
  useEffect(
    () => () => {
      clearTimeout(quiet.current);
      quiet.current = undefined;
    },
    [],
  );
  const waitForQuiet = () => {
    clearTimeout(quiet.current);
    const timer = setTimeout(() => {
      // Of the last movement, a busy page may tell only with its next frame.
      requestAnimationFrame(() => {
        if (quiet.current !== timer) return;
        quiet.current = undefined;
        setInHand(false);
        props.endDrag?.();
        props.endMomentum?.();
      });
    }, QUIET_MS);
    quiet.current = timer;
  };
  const gestures =
    Platform.OS === 'web'
      ? {
          onUserScroll: () => {
            const { distanceFromEnd, scrollLength } = list.current!.getState();
            setInHand(distanceFromEnd < scrollLength);
            props.beginDrag?.();
            waitForQuiet();
          },
        }
      : {
          onScrollBeginDrag: props.beginDrag,
          onScrollEndDrag: props.endDrag,
          onMomentumScrollBegin: props.beginMomentum,
          onMomentumScrollEnd: props.endMomentum,
        };

  return (
    <SketchesContext value={sketches}>
      <PullContext value={pull.tell}>
        <LongList
          ref={list}
          data={rows}
          renderItem={({ item }: { item: TimelineRow }) => drawRow(item)}
          keyExtractor={rowKey}
          getItemType={rowType}
          drawDistance={reach}
          estimatedItemSize={110}
          initialScrollIndex={start ?? (fromEnd && isOpened ? OPENED : undefined)}
          initialScrollAtEnd={fromEnd && !start && !isOpened}
          alignItemsAtEnd={fromEnd || props.isWhole}
          onReady={() => {
            setOpened(true);
            onReady();
          }}
          maintainVisibleContentPosition={KEEP}
          maintainScrollAtEnd={
            isFollowing &&
            !isInHand &&
            (was.hasGrown ? follows && (isReduced ? AT_ONCE : SMOOTH) : AT_ONCE)
          }
          maintainScrollAtEndThreshold={NEAR_NEWEST}
          onStartReached={props.onNearStart}
          onStartReachedThreshold={NEAR_START}
          onEndReached={props.onNearEnd}
          onEndReachedThreshold={NEAR_END}
          viewabilityConfigCallbackPairs={SEEN.map((viewabilityConfig) => ({
            viewabilityConfig,
            onViewableItemsChanged: props.onSeen,
          }))}
          onMetricsChange={(metrics) => {
            headerSize.current = metrics.headerSize;
          }}
          ListHeaderComponent={props.header}
          onScroll={(event) => {
            growReach();
            if (quiet.current !== undefined) {
              waitForQuiet();
              sketches.scrolled(event.nativeEvent.contentOffset.y, keysInView);
            }
            props.onScroll?.(event as NativeSyntheticEvent<NativeScrollEvent>);
          }}
          {...gestures}
          scrollEventThrottle={32}
          scrollEnabled={props.scrollEnabled}
          keyboardDismissMode="interactive"
          keyboardShouldPersistTaps="handled"
          showsVerticalScrollIndicator={false}
          style={FILL}
          contentContainerStyle={{ paddingTop, paddingBottom }}
        />
      </PullContext>
    </SketchesContext>
  );
}
