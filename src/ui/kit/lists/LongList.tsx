import { LegendList, type LegendListProps, type LegendListRef } from '@legendapp/list/react-native';
import type { Ref } from 'react';
import { Platform, type ViewStyle } from 'react-native';

export type LongListRef = LegendListRef;

interface LongListProps<Row> extends Omit<LegendListProps<Row>, 'keyExtractor'> {
  ref?: Ref<LongListRef>;
  keyExtractor: (row: Row, index: number) => string;
}

/** In a browser that draws bars, the list's own way of hiding them fails. */
const NO_BAR = Platform.select({ web: { scrollbarWidth: 'none' } as ViewStyle });

/**
 * A list that draws only the rows near the screen. It remembers their heights under the function that names them, and
 * with the heights everything that drew them: each screen gets a function of its own, or it would be held when closed.
 */
export const LongList = <Row,>({ keyExtractor, style, ...props }: LongListProps<Row>) => (
  <LegendList
    recycleItems={false}
    {...props}
    style={props.showsVerticalScrollIndicator === false ? [style, NO_BAR] : style}
    keyExtractor={(row, index) => keyExtractor(row, index)}
  />
);
