import { LegendList, type LegendListProps, type LegendListRef } from '@legendapp/list/react-native';
import type { Ref } from 'react';
import { Platform, type ViewStyle } from 'react-native';

export type LongListRef = LegendListRef;

interface LongListProps<Row> extends Omit<LegendListProps<Row>, 'keyExtractor'> {
  ref?: Ref<LongListRef>;
  keyExtractor: (row: Row, index: number) => string;
}

/** In browsers with visible scroll bars, the list's own way of hiding them fails. */
const NO_BAR = Platform.select({ web: { scrollbarWidth: 'none' } as ViewStyle });

/**
 * A list that renders only the rows near the screen. The library stores row heights by the
 * `keyExtractor` function, and with them everything that rendered the rows. So each list passes its
 * own function: a shared one would keep closed screens in memory.
 */
export const LongList = <Row,>({ keyExtractor, style, ...props }: LongListProps<Row>) => (
  <LegendList
    recycleItems={false}
    {...props}
    style={props.showsVerticalScrollIndicator === false ? [style, NO_BAR] : style}
    keyExtractor={(row, index) => keyExtractor(row, index)}
  />
);
