import { LegendList, type LegendListProps, type LegendListRef } from '@legendapp/list/react-native';
import type { Ref } from 'react';

export type LongListRef = LegendListRef;

interface LongListProps<Row> extends Omit<LegendListProps<Row>, 'keyExtractor'> {
  ref?: Ref<LongListRef>;
  keyExtractor: (row: Row, index: number) => string;
}

/**
 * A list that draws only the rows near the screen. It remembers their heights under the function that names them, and
 * with the heights everything that drew them: each screen gets a function of its own, or it would be held when closed.
 */
export const LongList = <Row,>({ keyExtractor, ...props }: LongListProps<Row>) => (
  <LegendList {...props} keyExtractor={(row, index) => keyExtractor(row, index)} />
);
