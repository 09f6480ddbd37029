import { useEffect, useState } from 'react';
import { StyleSheet, type ViewStyle } from 'react-native';
import { fillScreen } from '@/platform/fullscreen';
import { useScreenFocus, useStepBack } from '../../kit';

interface Frame {
  width: number;
  height: number;
  style: ViewStyle;
}

/** Places the video over the rest of the player. */
export const fullscreenFrame = (width: number, height: number): Frame => ({
  width,
  height,
  style: { ...styles.over, width, height },
});

/** Whether the lesson fills the screen. "Back" ends that first; opening another screen does too. */
export function useLessonFullscreen() {
  const isInFront = useScreenFocus();
  const [full, setFull] = useState(false);
  if (full && !isInFront) setFull(false);
  useEffect(() => (full ? fillScreen(() => setFull(false)) : undefined), [full]);
  const exit = () => setFull(false);
  useStepBack(full, exit);
  return { full, toggle: () => setFull((was) => !was), exit };
}

const styles = StyleSheet.create({ over: { position: 'absolute', top: 0, left: 0, zIndex: 10 } });
