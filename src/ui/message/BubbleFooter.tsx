/*
 * Draws the time and delivery marks of a message, and a pressable row with its failure text.
 * BubbleFooter takes its colours from the bubble unless it lies on a picture, where fixed white is
 * used over a dark backing. Its `place` also picks the layout: `below` stays in the flow, while
 * the keys of PLACES position it absolutely. RetryRow keeps no state of its own and hands presses
 * to its caller.
 */
import { StyleSheet, View, type ViewProps } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import type { BubbleColours } from '../common/bubble-colours';
import { Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { FOOTER_SIZE, type FooterPlace, footerTime } from './footer-place';
import { failureText, isOnItsWay } from './message-parts';
import { TextIcon } from './TextIcon';

const ON_PICTURE = { quiet: '#fff', tick: '#fff' };

interface BubbleFooterProps {
  m: MessageRecord;
  /**
   * Gates both marks: the clock while isOnItsWay holds, the tick once the message has neither
   * `status` nor `saving`. Messages of others show just the time.
   */
  mine: boolean;
  colours: Pick<BubbleColours, 'quiet' | 'tick'>;
  place: FooterPlace;
  /** Side padding that the box lacks, for a footer on its own line. */
  side: number;
  /** Props of the spoken label, if the footer carries it. */
  speech: ViewProps | undefined;
}

/** The message's time and delivery state. */
export function BubbleFooter({ m, mine, colours, place, side, speech }: BubbleFooterProps) {
  const isOnPicture = place === 'picture';
  // On a picture the 0.7 opacity of `styles.quiet` is left off as well, so the time stays fully
  // white.
  const { quiet, tick } = isOnPicture ? ON_PICTURE : colours;
  return (
    <View
      {...speech}
      style={[
        styles.footer,
        place === 'below' ? side > 0 && { marginHorizontal: side } : PLACES[place],
      ]}
    >
      <Txt size={FOOTER_SIZE} color={quiet} style={mine && !isOnPicture && styles.quiet}>
        {footerTime(m)}
      </Txt>
      {mine && isOnItsWay(m) && <TextIcon name="clock" size={12} color={quiet} />}
      {mine && !m.status && !m.saving && (
        <TextIcon name="check" size={14} color={tick} width={2.4} />
      )}
    </View>
  );
}

interface RetryRowProps {
  m: MessageRecord;
  onPress: () => void;
  /**
   * Spread last on the Press, so a key such as `style` in it would replace the row's own.
   */
  touch: ViewProps;
}

export function RetryRow({ m, onPress, touch }: RetryRowProps) {
  const theme = useTheme();
  return (
    <Press
      onPress={onPress}
      hitSlop={6}
      style={[styles.retry, { backgroundColor: theme.surface }]}
      {...touch}
    >
      <TextIcon name="alert" size={15} color={theme.danger} />
      <Txt size={12.5} color={theme.danger} style={styles.words}>
        {failureText(m)}
      </Txt>
    </Press>
  );
}

/**
 * Keyed by `place`. `below` has no entry: it only gets a side margin, and only when `side` is
 * above 0.
 */
const PLACES = StyleSheet.create({
  'last line': { position: 'absolute', right: 11, bottom: 6 },
  picture: {
    position: 'absolute',
    right: 10,
    bottom: 10,
    paddingHorizontal: 6,
    borderRadius: 8,
    backgroundColor: 'rgba(0,0,0,0.55)',
  },
});

const styles = StyleSheet.create({
  footer: {
    flexDirection: 'row',
    alignItems: 'center',
    justifyContent: 'flex-end',
    alignSelf: 'flex-end',
    gap: 4,
  },
  quiet: { opacity: 0.7 },
  retry: {
    flexDirection: 'row',
    alignItems: 'center',
    gap: 5,
    minHeight: 32,
    marginTop: 3,
    paddingHorizontal: 8,
    borderRadius: 8,
  },
  words: { flexShrink: 1 },
});
