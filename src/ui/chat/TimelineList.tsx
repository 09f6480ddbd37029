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

/** A row counts as seen once 10% of it, or 10% of the screen, has been visible for `SEEN_MS`. */
const SEEN_PERCENT = 10;
const SEEN_MS = 100;
const SEEN = [
  { id: 'row', itemVisiblePercentThreshold: SEEN_PERCENT, minimumViewTime: SEEN_MS },
  { id: 'screen', viewAreaCoveragePercentThreshold: SEEN_PERCENT, minimumViewTime: SEEN_MS },
];

/** A wheel has no end event: its gesture ends after this time without scrolling. */
const QUIET_MS = 160;

/** Delay before following stops: a scroll cut short leaves the end below the screen. */
const FOLLOW_MS = 500;

const JUMP_PLACE = 0.2;

/** Distance from an end at which the next page loads, as a share of the visible height. */
const NEAR_START = 0.3;
const NEAR_END = 0.4;

/** The list reports its end only once, so a failed page is requested again at this interval. */
const ASK_AGAIN_MS = 3_000;

// Each setting fixes a fault seen. Test changes with full windows, short chats and the last page.
const KEEP = { data: true, size: true };
const ON = { dataChange: true, itemLayout: true, layout: true, footerLayout: true };
const SMOOTH = { animated: true, on: ON };
const AT_ONCE = { animated: false, on: ON };
const FILL = { flex: 1 };

/** For a list that opened at its end. Without an index it would return to its first position. */
const OPENED = { index: 0, viewOffset: 0 };

/** What other modules can call on the list. */
export interface TimelineListHandle {
  /** The first and the last row in view. */
  range: () => [first: number, last: number];
  /** Where a row begins, from the top of the list's own area; undefined while it isn't laid out. */
  topOf: (index: number) => number | undefined;
  /** Rows that will count as seen if they stay in view. */
  rowsInView: () => TimelineRow[];
  /** The height of this row and all below it. */
  heightFrom: (index: number) => number;
  /** The height below the visible part, and the visible height. */
  extent: () => { below: number; height: number };
  /** Resolves when the row is in position. */
  scrollToRow: (index: number, animated: boolean) => Promise<void>;
  scrollToEnd: (animated: boolean) => void;
  /** Whether the list is kept still, because a message is being swiped. */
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
  /** Rows that don't fill the list are aligned to its bottom. */
  isWhole: boolean;
  paddingTop: number;
  paddingBottom: number;
  header?: ReactElement;
  scrollEnabled: boolean;
  /** Called when the rows are in position. */
  onReady: () => void;
  onNearStart?: () => void;
  onNearEnd?: () => void;
}

/** The scrolling list of a timeline. No other module depends on the list library. */
export function TimelineList(props: TimelineListProps) {
  const { ref, rows, drawRow, follows, fromEnd, paddingTop, paddingBottom, onReady } = props;
  const isReduced = useReducedMotion();
  const list = useRef<LongListRef>(null);
  const [reach, growReach] = useReach(rows);
  const headerSize = useRef(0);
  const [start] = useState(
    props.start === undefined ? undefined : { index: props.start, viewOffset: props.startOffset },
  );
  // Switches off opening at the end, or the list would scroll there whenever rows arrive.
  const [isOpened, setOpened] = useState(false);
  // Following starts one frame after the last newer page, or the list would skip that page.
  const [isFollowing, setFollowing] = useState(follows);
  useEffect(() => {
    if (!follows) {
      const timer = setTimeout(() => setFollowing(false), FOLLOW_MS);
      return () => clearTimeout(timer);
    }
    const frame = requestAnimationFrame(() => setFollowing(true));
    return () => cancelAnimationFrame(frame);
  }, [follows]);
  // While the user scrolls, following the end would pull the list back as rows above are measured.
  const [isInHand, setInHand] = useState(false);
  const pull = usePull(list, follows, setInHand);
  // The scroll is animated only for new rows at the end, not for older ones above a short chat. Not
  // behind another screen either: the page loses the scroll position there, and on return the list
  // would run down from its first row.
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
      // A busy page may report the last scroll event only with its next frame.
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
