import { StyleSheet, View, type ViewProps } from 'react-native';
import type { MessageRecord } from '@/lib/records';
import { Press, Txt } from '../kit';
import { useTheme } from '../kit/look/theme';
import { FOOTER_SIZE, type FooterPlace, footerTime } from './footer-place';
import { failureText, isOnItsWay } from './message-parts';
import { TextIcon } from './TextIcon';

interface BubbleFooterProps {
  m: MessageRecord;
  mine: boolean;
  ink: string;
  place: FooterPlace;
  /** The room that the box leaves to a line of its own at the sides. */
  side: number;
  /** Where it says the message's sentence. */
  speech: ViewProps | undefined;
}

/** When the message was written and what became of it. */
export function BubbleFooter({ m, mine, ink, place, side, speech }: BubbleFooterProps) {
  const theme = useTheme();
  const isOnPicture = place === 'picture';
  const colour = isOnPicture ? '#fff' : ink;
  return (
    <View
      {...speech}
      style={[
        styles.footer,
        place === 'below' ? side > 0 && { marginHorizontal: side } : PLACES[place],
      ]}
    >
      <Txt size={FOOTER_SIZE} color={colour} style={mine && !isOnPicture && styles.quiet}>
        {footerTime(m)}
      </Txt>
      {mine && isOnItsWay(m) && <TextIcon name="clock" size={12} color={colour} />}
      {mine && !m.status && !m.saving && (
        <TextIcon name="check" size={14} color={isOnPicture ? '#fff' : theme.check} width={2.4} />
      )}
    </View>
  );
}

interface RetryRowProps {
  m: MessageRecord;
  onPress: () => void;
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
