/*
 * Draws the black box that holds a lesson's video and lays the watermark and the full-screen
 * button over it. One width and height are worked out per render, for the normal or the
 * full-screen layout, and go to both the box and the watermark, so the moving text is placed
 * within what is really drawn. Whether the lesson is full screen is the caller's state: the button
 * calls back, and the new value returns as a prop.
 */
import type { ReactElement } from 'react';
import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { t } from '@/i18n';
import type { LessonPlayRecord } from '@/lib/records';
import { IconButton, LeftToRight } from '../../kit';
import { fullscreenFrame } from './fullscreen';
import { watermarkText } from './stream';
import { Watermark } from './Watermark';

interface VideoFrameProps {
  /** The size of the player's whole area. */
  area: { width: number; height: number };
  isFull: boolean;
  onToggle: () => void;
  watermark: LessonPlayRecord['watermark'];
  /** Uses the provider's player, whose controls need a minimum height. */
  isEmbed: boolean;
  /** The video; without one the frame is black. */
  children: ReactElement | null;
}

const LEAST_EMBED = 200;

/** The height for the player's full width. A wide window keeps space for the content below. */
export function frameHeight(width: number, windowHeight: number, isEmbed: boolean): number {
  // 16:9, rounded: a width of 360 gives 203. An embed 320 wide would get 180 and is raised to 200.
  const wanted = Math.max(isEmbed ? LEAST_EMBED : 0, Math.round((width * 9) / 16));
  // The cap comes last, so it beats the embed's minimum: in a window 300 high, even an embed gets
  // 192.
  return Math.min(wanted, Math.round(windowHeight * 0.64));
}

export function VideoFrame(props: VideoFrameProps) {
  const { area, isFull, onToggle, watermark, isEmbed, children } = props;
  const { height: windowHeight } = useWindowDimensions();
  const { width, height, style } = isFull
    ? fullscreenFrame(area.width, area.height)
    : {
        width: area.width,
        height: frameHeight(area.width, windowHeight, isEmbed),
        style: null,
      };
  // Both modes return the same tree with other styles, so toggling keeps the player mounted.
  return (
    <View style={[styles.frame, { width, height }, style]}>
      {children}
      {children && (
        <>
          {watermark && <Watermark text={watermarkText(watermark)} width={width} height={height} />}
          <LeftToRight style={styles.corner}>
            <View style={styles.button}>
              <IconButton
                icon={isFull ? 'collapse' : 'expand'}
                label={t(isFull ? 'course.lesson.exitFullscreen' : 'course.lesson.enterFullscreen')}
                color="#fff"
                onPress={onToggle}
              />
            </View>
          </LeftToRight>
        </>
      )}
    </View>
  );
}

const styles = StyleSheet.create({
  frame: { backgroundColor: '#000' },
  corner: {
    position: 'absolute',
    top: 8,
    start: 8,
    end: 8,
    alignItems: 'flex-end',
    pointerEvents: 'box-none',
  },
  button: { borderRadius: 22, backgroundColor: 'rgba(0,0,0,0.45)' },
});
