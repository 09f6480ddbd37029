/*
 * Draws one timeline model as a list, or its empty content if it has no rows, in a layer that
 * fills the parent. A layer that isn't visible is transparent but still laid out, so its list can
 * find its position and report through `onReady` with the model's key. Slides are driven by shared
 * values, which give each layer its vertical offset.
 */
import { type ReactElement, useEffect, useLayoutEffect, useRef, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import Animated, { type SharedValue, useAnimatedStyle } from 'react-native-reanimated';
import type { TimelineModel } from './timeline-model';
import type { TimelineRow } from './timeline-rows';
import { type ListEvents, TimelineList, type TimelineListHandle } from './TimelineList';

/** A layer that hasn't reported ready by then is shown anyway. */
const PATIENCE_MS = 2_500;

/** A running slide from one layer to another. */
export interface Travel {
  from: string;
  to: string;
  /**
   * With 1 the new layer comes in from below, with -1 from above.
   */
  dir: number;
}

/** How rows are drawn and where they begin; the same for all layers. */
export interface TimelineFrame extends ListEvents {
  drawRow: (row: TimelineRow) => ReactElement;
  paddingTop: number;
  paddingBottom: number;
  /** Distance of the opening row from the top. */
  startOffset: number;
}

interface TimelineLayerProps {
  model: TimelineModel;
  frame: TimelineFrame;
  /** On screen, or sliding there. */
  visible: boolean;
  /** Only the active layer takes touches and reports events. */
  active: boolean;
  travel: SharedValue<Travel>;
  progress: SharedValue<number>;
  height: SharedValue<number>;
  onReady: (key: string) => void;
  onPresented: (list: TimelineListHandle) => () => void;
}

/** One list of the timeline, hidden until its rows are in position. */
export function TimelineLayer(layer: TimelineLayerProps) {
  const { model, frame, visible, active, travel, progress, height, onReady, onPresented } = layer;
  const { key, props } = model;
  const list = useRef<TimelineListHandle>(null);
  const isEmpty = props.rows.length === 0;

  const report = useRef(() => {});
  // Runs after every render, so the effects below call the latest `onReady` and key without having
  // to restart.
  useLayoutEffect(() => {
    report.current = () => onReady(key);
  });
  // Without rows there is no list to report ready, so the layer does it itself.
  useEffect(() => {
    if (isEmpty) report.current();
  }, [isEmpty]);

  // Keeps the first value: a later change of `props.start` neither moves the opening row nor
  // restarts the timers.
  const [start] = useState(props.start);
  useEffect(() => {
    if (visible) return undefined;
    // There are two waits: after 2.5 s the list is scrolled to its opening row, if it has one, and
    // after 5 s the layer reports ready regardless. `timer` is reassigned so that the cleanup
    // cancels whichever wait is running.
    let timer = setTimeout(() => {
      if (start !== undefined) void list.current?.scrollToRow(start, false);
      timer = setTimeout(() => report.current(), PATIENCE_MS);
    }, PATIENCE_MS);
    return () => clearTimeout(timer);
  }, [start, visible]);

  useLayoutEffect(() => {
    // The function that `onPresented` returns serves as the cleanup, run when the layer stops
    // being active or its rows are gone.
    if (active && !isEmpty && list.current) return onPresented(list.current);
    return undefined;
  }, [active, isEmpty, onPresented]);

  const moved = useAnimatedStyle(() => {
    const { from, to, dir } = travel.get();
    const way = height.get() * dir;
    // With a height of 800, `dir` 1 and progress 0.25, the arriving layer is at 600 and the
    // leaving one at -200, so they stay one height apart. Layers outside the slide stay at 0.
    const offset =
      to === key ? way * (1 - progress.get()) : from === key ? -way * progress.get() : 0;
    return { transform: [{ translateY: offset }] };
  });

  // What remains in `events` is passed to the list only while the layer is active, as are the
  // handlers that load older and newer pages.
  const { drawRow, paddingTop, paddingBottom, startOffset, ...events } = frame;
  return (
    <Animated.View style={[StyleSheet.absoluteFill, moved]}>
      <View
        style={[
          styles.layer,
          !visible && styles.unseen,
          { pointerEvents: active ? 'auto' : 'none' },
        ]}
        aria-hidden={!active}
        accessibilityElementsHidden={!active}
        importantForAccessibility={active ? 'auto' : 'no-hide-descendants'}
      >
        {isEmpty ? (
          props.empty
        ) : (
          <TimelineList
            ref={list}
            rows={props.rows}
            drawRow={drawRow}
            start={start}
            startOffset={startOffset}
            fromEnd={props.fromEnd}
            follows={props.follows}
            isWhole={props.isWhole}
            paddingTop={paddingTop}
            paddingBottom={paddingBottom}
            header={props.header}
            scrollEnabled={active}
            onReady={() => onReady(key)}
            {...(active && { ...events, onNearStart: props.older, onNearEnd: props.newer })}
          />
        )}
      </View>
    </Animated.View>
  );
}

const styles = StyleSheet.create({ layer: { flex: 1 }, unseen: { opacity: 0 } });
