import { StyleSheet, View, type ViewProps } from 'react-native';
import { t } from '@/i18n';
import { clock } from '@/i18n/format';
import type { MessageRecord } from '@/lib/records';
import { Press, Txt } from '../kit';
import { useTheme } from '../theme';
import { failureText, isEdited } from './message-parts';
import { TextIcon } from './TextIcon';

interface BubbleFooterProps {
  m: MessageRecord;
  mine: boolean;
  ink: string;
  /** The room that the box leaves to it at the sides. */
  side: number;
  /** Where it says the message's sentence. */
  speech: ViewProps | undefined;
}

/** When the message was written and what became of it. */
export function BubbleFooter({ m, mine, ink, side, speech }: BubbleFooterProps) {
  const theme = useTheme();
  const time = clock(m.created_at);
  return (
    <View {...speech} style={[styles.footer, side > 0 && { marginHorizontal: side }]}>
      <Txt size={11} color={ink} style={mine && styles.quiet}>
        {isEdited(m) ? `${t('Bubble.edited')} ${time}` : time}
      </Txt>
      {mine && m.status === 'pending' && <TextIcon name="clock" size={12} color={ink} />}
      {mine && !m.status && <TextIcon name="check" size={14} color={theme.check} width={2.4} />}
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
