import { type DimensionValue, Platform, StyleSheet } from 'react-native';

const TEXT = 720;
const PANEL = 480;
const TABLE = 1100;

/** What the parent lacks of the window's width. That much or more is no bar: the parent is a column itself, or has sides. */
const LACK = '(100vw - 100%)';
const NO_BAR = '24px';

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
      web: `clamp(0px, min(${LACK} / 2, (${NO_BAR} - ${LACK}) * 99), (100% - ${maxWidth}px) / 2)` as DimensionValue,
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
