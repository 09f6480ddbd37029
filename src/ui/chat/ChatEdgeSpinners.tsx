import { type StyleProp, StyleSheet, type ViewStyle } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useStore } from '@/lib/store';
import { useIsLate } from '../kit';
import { HistorySpinner } from './ChatSkeleton';
import type { Direction } from './timeline-model';

/** Faster pages load without a spinner. */
const LATE_MS = 400;

/** The floating date takes the middle. */
const BESIDE_DAY = { alignItems: 'flex-end', paddingHorizontal: 12 } as const;

interface ChatEdgeSpinnersProps {
  id: string;
  /** A jump is looking for older (-1) or newer (1) messages. */
  seeking: Direction;
  top?: number;
  bottom?: number;
}

/** Spinners at the list's ends while older or newer messages load. */
export function ChatEdgeSpinners({ id, seeking, top = 10, bottom = 12 }: ChatEdgeSpinnersProps) {
  const edge = useStore(({ pagingEdge }) => pagingEdge[id]);
  const isLate = useIsLate(seeking !== 0 || edge !== undefined, LATE_MS);
  if (!isLate) return null;
  return (
    <>
      {(seeking === -1 || edge === 'older') && <Spinner place={[{ top }, BESIDE_DAY]} />}
      {(seeking === 1 || edge === 'newer') && <Spinner place={{ bottom }} />}
    </>
  );
}

const Spinner = ({ place }: { place: StyleProp<ViewStyle> }) => (
  <Animated.View
    entering={FadeIn.duration(150)}
    exiting={FadeOut.duration(120)}
    style={[styles.place, place]}
  >
    <HistorySpinner />
  </Animated.View>
);

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
});
