import { type ReactNode, useCallback, useEffect, useState } from 'react';
import { StyleSheet, View } from 'react-native';
import { cancelAnimation, useSharedValue, withTiming } from 'react-native-reanimated';
import { scheduleOnRN } from 'react-native-worklets';
import { cubicOut, useReducedMotion } from '../kit';
import {
  showTimeline,
  type TimelineModel,
  type TimelineState,
  updateTimeline,
} from './timeline-model';
import { type TimelineFrame, TimelineLayer, type Travel } from './TimelineLayer';
import type { TimelineListHandle } from './TimelineList';

const SLIDE = { duration: 380, easing: cubicOut };
const STILL: Travel = { from: '', to: '', dir: 0 };

interface ChatTimelineProps {
  model: TimelineModel | undefined;
  access: string;
  frame: TimelineFrame;
  /** Shown while there is no layer. */
  placeholder: ReactNode;
  /** Called when a layer becomes the active one; returns the cleanup. */
  onPresented: (list: TimelineListHandle) => () => void;
}

/**
 * The messages. Each new window is laid out in a hidden layer, which replaces the visible one once
 * its rows are in position.
 */
export function ChatTimeline({
  model,
  access,
  frame,
  placeholder,
  onPresented,
}: ChatTimelineProps) {
  const isReduced = useReducedMotion();
  const [state, setState] = useState<TimelineState>({ incoming: undefined, shown: undefined });
  const { incoming, shown } = state;
  if (incoming !== model || (shown && shown.access !== access)) {
    setState(updateTimeline(state, model, access));
  }

  const travel = useSharedValue(STILL);
  const progress = useSharedValue(1);
  const height = useSharedValue(0);
  /** The layer that is sliding in. */
  const [arriving, setArriving] = useState<string>();

  // Another window was requested: the slide is cancelled until its layer is ready.
  if (arriving !== undefined && arriving !== incoming?.key) setArriving(undefined);

  const show = useCallback((key: string) => {
    setArriving(undefined);
    setState((now) => showTimeline(now, key));
  }, []);

  const onReady = (key: string) => {
    if (incoming?.key !== key || shown?.key === key) return;
    if (!shown || incoming.slide === 0 || height.get() === 0 || isReduced) show(key);
    else {
      travel.set({ from: shown.key, to: key, dir: incoming.slide });
      progress.set(0);
      // Two frames later the layer is placed beside the screen and may become visible.
      requestAnimationFrame(() => requestAnimationFrame(() => setArriving(key)));
    }
  };

  useEffect(() => {
    if (arriving === undefined) return undefined;
    progress.set(
      withTiming(1, SLIDE, (isFinished) => {
        'worklet';
        if (isFinished) scheduleOnRN(show, arriving);
      }),
    );
    return () => {
      cancelAnimation(progress);
      progress.set(1);
      travel.set(STILL);
    };
  }, [arriving, progress, show, travel]);

  const layers = [...new Set([shown, incoming])].filter((layer) => layer !== undefined);
  return (
    <View
      style={styles.frame}
      onLayout={({ nativeEvent }) => height.set(nativeEvent.layout.height)}
    >
      {!shown && placeholder}
      {layers.map((layer) => (
        <TimelineLayer
          key={layer.key}
          model={layer}
          frame={frame}
          visible={layer === shown || layer.key === arriving}
          active={layer === shown && layer === incoming}
          travel={travel}
          progress={progress}
          height={height}
          onReady={onReady}
          onPresented={onPresented}
        />
      ))}
    </View>
  );
}

const styles = StyleSheet.create({ frame: { flex: 1, overflow: 'hidden' } });
