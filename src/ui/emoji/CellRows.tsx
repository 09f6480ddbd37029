/*
 * Lays out groups of cells as one scrolling list, in which a title and a line of cells are both
 * rows. `cellRows` cuts a group into such rows, and `CellRows` draws them with the caller's
 * `draw`. The rows of several groups can be joined into one array, since each row says by its
 * shape what it is.
 */
import type { ReactElement, ReactNode } from 'react';
import { FlatList, StyleSheet, useWindowDimensions, View } from 'react-native';
import { Txt } from '../kit';
import { gridByArrows } from './grid-keys';

/** Greatest width of the panel, on wide windows. */
const WIDEST = 480;

/**
 * A window 390 wide gives 390, and one 1200 wide gives 480.
 */
export const usePanelWidth = (): number => Math.min(useWindowDimensions().width, WIDEST);

/**
 * The presence of `title` tells the two kinds apart when a row is drawn.
 */
type CellRow<Cell> = { title: string } | { cells: readonly Cell[] };

/** The rows of a titled group of cells. */
export function cellRows<Cell>(
  title: string,
  cells: readonly Cell[],
  columns: number,
): CellRow<Cell>[] {
  // The title comes first, also for a group without cells.
  const rows: CellRow<Cell>[] = [{ title }];
  // `columns` must be at least 1, or the loop would not end. 20 cells in 9 columns give the title
  // and rows of 9, 9 and 2.
  for (let at = 0; at < cells.length; at += columns) {
    rows.push({ cells: cells.slice(at, at + columns) });
  }
  return rows;
}

interface CellRowsProps<Cell> {
  rows: readonly CellRow<Cell>[];
  /** Draws a cell with its key. */
  draw: (cell: Cell) => ReactElement;
  footer?: ReactElement;
}

/** Square cells in rows that scroll, under titles. */
export function CellRows<Cell>({ rows, draw, footer }: CellRowsProps<Cell>) {
  // The wrapping view takes the props of `gridByArrows`, so they cover all rows. Taps reach the
  // cells even while the keyboard is open, and don't close it.
  return (
    <View {...gridByArrows} style={styles.list}>
      <FlatList
        data={rows}
        keyExtractor={(_, index) => String(index)}
        renderItem={({ item }): ReactNode & ReactElement =>
          'title' in item ? (
            <Txt role="heading" size={12.5} dim={3} style={styles.title}>
              {item.title}
            </Txt>
          ) : (
            <View style={styles.row}>{item.cells.map(draw)}</View>
          )
        }
        ListFooterComponent={footer}
        keyboardShouldPersistTaps="always"
        showsVerticalScrollIndicator={false}
        initialNumToRender={8}
      />
    </View>
  );
}

/**
 * Rows have no justification, so a shorter last row starts at the same edge as the full ones.
 */
const styles = StyleSheet.create({
  list: { flex: 1, minHeight: 0 },
  title: { paddingHorizontal: 12, paddingTop: 10, paddingBottom: 4 },
  row: { flexDirection: 'row' },
});
