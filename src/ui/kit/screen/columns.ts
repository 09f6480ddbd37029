import { type DimensionValue, Platform, StyleSheet } from 'react-native';

const TEXT = 720;
const PANEL = 480;
const TABLE = 1100;

/**
 * In the middle of its window. On some computers a scroller's bar takes room at its end: the column moves by half of
 * that, and stands still below the header when the bar comes or goes.
 */
const column = (maxWidth: number) =>
  ({
    width: '100%',
    maxWidth,
    alignSelf: 'center',
    start: Platform.select({
      web: `clamp(0px, (100vw - 100%) / 2, (100% - ${maxWidth}px) / 2)` as DimensionValue,
    }),
  }) as const;

/** A wide window is no stretched phone: what is read stands in its middle, what is pressed in a narrower column. */
export const columns = StyleSheet.create({
  text: column(TEXT),
  panel: column(PANEL),
  table: column(TABLE),
});

/** The room that a window leaves on each side of the text. */
export const besideText = (windowWidth: number): number => Math.max(0, (windowWidth - TEXT) / 2);
