import { StyleSheet, View, type ViewProps } from 'react-native';
import { t } from '@/i18n';
import { clock } from '@/i18n/format';
import type { MessageRecord } from '@/lib/records';
import { Press, Txt } from '../kit';
import { useTheme } from '../theme';
import type { MessageAction } from './bubble-touch';
import { TextIcon } from './TextIcon';
import { pressedByKeys } from './touch-events';

interface BubbleFooterProps {
  m: MessageRecord;
  mine: boolean;
  ink: string;
  /** The room that the box leaves to it at the sides. */
  side: number;
  actions: readonly MessageAction[];
}

const KEEPS_ITS_WORDS: readonly string[] = ['deleted', 'poll', 'signal'];

/** When it was written and what became of it; for screen readers, where its actions are. */
export function BubbleFooter({ m, mine, ink, side, actions }: BubbleFooterProps) {
  const theme = useTheme();
  const time = clock(m.created_at);
  const isEdited = m.edited_at != null && !KEEPS_ITS_WORDS.includes(m.kind);
  const edited = t('Bubble.edited');
  const small = { size: 11, color: ink, style: mine && styles.quiet };
  const readable = m.kind === 'deleted' || m.hidden ? '' : m.text;
  const run = (name: string) => actions.find((action) => action.name === name)?.run();
  const menu = actions.find(({ name }) => name === 'messageActions');
  return (
    <View
      {...(actions.length > 0 && {
        accessible: true,
        accessibilityLabel: readable || t('chat.touch.messageActions'),
        'aria-valuetext': isEdited ? `${edited}, ${time}` : time,
        accessibilityActions: actions.map(({ name, label }) => ({ name, label })),
        onAccessibilityAction: ({ nativeEvent }) => run(nativeEvent.actionName),
      })}
      {...(menu && { role: 'button', 'aria-haspopup': 'menu', ...pressedByKeys(menu.run) })}
      style={[styles.footer, side > 0 && { marginHorizontal: side }]}
    >
      {isEdited && <Txt {...small}>{edited}</Txt>}
      <Txt {...small}>{time}</Txt>
      {mine && m.status === 'pending' && <TextIcon name="clock" size={12} color={ink} />}
      {mine && !m.status && <TextIcon name="check" size={14} color={theme.check} width={2.4} />}
    </View>
  );
}

interface RetryRowProps {
  onPress: () => void;
  touch: ViewProps;
}

export function RetryRow({ onPress, touch }: RetryRowProps) {
  const theme = useTheme();
  return (
    <Press onPress={onPress} hitSlop={6} style={styles.retry} {...touch}>
      <TextIcon name="alert" size={15} color={theme.danger} />
      <Txt size={12.5} color={theme.danger} style={styles.words}>
        {t('Bubble.couldntSendTapToRetryBubble')}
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
  retry: { flexDirection: 'row', alignItems: 'center', gap: 5, minHeight: 32 },
  words: { flexShrink: 1 },
});
