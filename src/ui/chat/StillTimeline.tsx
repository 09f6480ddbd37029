import { StyleSheet, useWindowDimensions, View } from 'react-native';
import { PicturesWait } from '../kit';
import { openingRows } from './opening-rows';
import type { TimelineSettings } from './timeline-model';
import { drawStillRow } from './TimelineRowView';

/** Least height of a chat's bars together. */
const BARS = 110;

interface StillTimelineProps {
  settings: TimelineSettings;
  paddingTop: number;
  paddingBottom: number;
  /** Distance of the opening row from the top. */
  startOffset: number;
}

/**
 * A static copy of the messages that the list opens with. It renders in a fraction of the list's
 * time, and is shown until the list is ready.
 */
export function StillTimeline({
  settings,
  paddingTop,
  paddingBottom,
  startOffset,
}: StillTimelineProps) {
  const { rows, fromEnd } = settings;
  const { width, height } = useWindowDimensions();
  const start = settings.start ?? (fromEnd ? rows.length : 0);
  const { above, below } = openingRows(rows, start, { width, height: height - BARS });
  return (
    <View
      aria-hidden
      importantForAccessibility="no-hide-descendants"
      style={[styles.area, { paddingTop: start > 0 ? startOffset : paddingTop, paddingBottom }]}
    >
      <PicturesWait value>
        <View style={styles.below}>
          <View style={styles.above}>{above.map(drawStillRow)}</View>
          {below.map(drawStillRow)}
        </View>
      </PicturesWait>
    </View>
  );
}

const styles = StyleSheet.create({
  area: { ...StyleSheet.absoluteFill, overflow: 'hidden', pointerEvents: 'none' },
  // At the bottom if the rows leave room, otherwise at the top.
  below: { marginTop: 'auto', flexShrink: 0 },
  above: { position: 'absolute', bottom: '100%', left: 0, right: 0 },
});
