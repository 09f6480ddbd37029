import { type DimensionValue, Platform, StyleSheet } from 'react-native';

const TEXT = 720;
const PANEL = 480;
const TABLE = 1100;

/**
 * How much narrower the parent is than the window. Less than `NO_BAR` is a scroll bar; otherwise
 * the parent is a column itself, or has margins.
 */
const LACK = '(100vw - 100%)';
const NO_BAR = '24px';

/**
 * A column in the middle of its window. Where a scroll bar takes space, the column shifts by half
 * of that: it stays in line with the header when the bar comes or goes.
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

/** In wide windows, content keeps to the middle, and buttons to a narrower column than text. */
export const columns = StyleSheet.create({
  text: column(TEXT),
  panel: column(PANEL),
  table: column(TABLE),
});

/** The space on each side of the text column. */
export const besideText = (windowWidth: number): number => Math.max(0, (windowWidth - TEXT) / 2);
