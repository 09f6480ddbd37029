import { StyleSheet } from 'react-native';
import Animated, { FadeIn, FadeOut } from 'react-native-reanimated';
import { useStore } from '@/lib/store';
import { HistorySpinner } from './ChatSkeleton';
import type { Direction } from './timeline-model';

interface ChatEdgeSpinnersProps {
  id: string;
  /** A jump is looking for older (-1) or newer (1) messages. */
  seeking: Direction;
  top?: number;
  bottom?: number;
}

/** Tell that the server is being asked for older or newer messages. */
export function ChatEdgeSpinners({ id, seeking, top = 10, bottom = 12 }: ChatEdgeSpinnersProps) {
  const edge = useStore(({ pagingEdge }) => pagingEdge[id]);
  return (
    <>
      {(seeking === -1 || edge === 'older') && <Spinner place={{ top }} />}
      {(seeking === 1 || edge === 'newer') && <Spinner place={{ bottom }} />}
    </>
  );
}

const Spinner = ({ place }: { place: { top: number } | { bottom: number } }) => (
  <Animated.View
    entering={FadeIn.duration(150).delay(140)}
    exiting={FadeOut.duration(120)}
    style={[styles.place, place]}
  >
    <HistorySpinner />
  </Animated.View>
);

const styles = StyleSheet.create({
  place: { position: 'absolute', left: 0, right: 0, alignItems: 'center', pointerEvents: 'none' },
});
