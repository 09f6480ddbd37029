/*
 * Shows one scheduled message as a card with its sending time, its content and three actions: send
 * now, change the time or cancel. The card changes nothing itself; it hands each press to its
 * parent, which also tells it when to block the buttons. The content is worked out once and used
 * twice, in full for the text on the card and cut short for the buttons' spoken labels.
 */
import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import { labelled } from '@/i18n/format';
import { localizeDisplayName } from '@/i18n/server';
import { cutText } from '@/i18n/text';
import type { ScheduledMessageRecord } from '@/lib/records';
import { useStore } from '@/lib/store';
import { whenLabel } from '../../common/ScheduleSheet';
import { Icon, type IconName, Press, Txt } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';

interface ScheduledCardProps {
  message: ScheduledMessageRecord;
  /**
   * Blocks all three actions together, so a message can't be cancelled from this card while, say,
   * its sending is under way.
   */
  isBusy: boolean;
  onSend: () => void;
  onDelay: () => void;
  onCancel: () => void;
}

/** How much of a message's text screen readers say to identify it. */
const OF_NAMES = 40;

/**
 * Text comes first, so a photo with a caption shows the caption. Empty text falls through to the
 * kind, and a kind other than image or file is shown by its raw name.
 */
function contentOf({ text, kind }: ScheduledMessageRecord): string {
  if (text) return text;
  if (kind === 'image') return t('chat.scheduled.photoId');
  return kind === 'file' ? t('chat.scheduled.fileId') : kind;
}

export function ScheduledCard({ message, isBusy, onSend, onDelay, onCancel }: ScheduledCardProps) {
  const theme = useTheme();
  const { sender } = message;
  // The sender's name is shown only for other people's messages. With neither a user nor a sender
  // both ids are undefined and count as equal, but then there is no name to show anyway.
  const isMine = useStore(({ me }) => me?.id === sender?.id);
  const content = contentOf(message);
  // Several cards can be on screen with the same three buttons. Adding the start of the message to
  // each label lets screen reader users tell which message a button acts on.
  const about = cutText(content, OF_NAMES);
  return (
    <View style={[styles.card, { backgroundColor: theme.surface }]}>
      <View style={styles.top}>
        <Icon name="clock" size={18} color={theme.accent} />
        <Txt w="bold" size={14} color={theme.accent} style={styles.time}>
          {whenLabel(message.send_at)}
        </Txt>
        {sender && !isMine && (
          <Txt size={13} dim={3} numberOfLines={1} style={styles.sender}>
            {localizeDisplayName(sender.name)}
          </Txt>
        )}
      </View>
      <Txt textFlow="content" numberOfLines={6}>
        {content}
      </Txt>
      <View style={[styles.actions, { borderColor: theme.line }]}>
        <Action
          icon="send"
          title={t('chat.scheduled.sendNowId')}
          about={about}
          off={isBusy}
          onPress={onSend}
        />
        <Action
          icon="calendar"
          title={t('chat.scheduled.changeTimeId')}
          about={about}
          off={isBusy}
          onPress={onDelay}
        />
        <Action
          danger
          icon="trash"
          title={t('admin.chat.cancelId')}
          about={about}
          off={isBusy}
          onPress={onCancel}
        />
      </View>
    </View>
  );
}

interface ActionProps {
  icon: IconName;
  title: string;
  /** The message, as named for screen readers. */
  about: string;
  /**
   * Disables the press but leaves the colours to Press, as ink depends on danger alone.
   */
  off: boolean;
  danger?: boolean;
  onPress: () => void;
}

/**
 * The visible title stays short, while the spoken label joins it with the message.
 */
function Action({ icon, title, about, off, danger, onPress }: ActionProps) {
  const theme = useTheme();
  const ink = danger ? theme.danger : theme.accent;
  return (
    <Press
      accessibilityLabel={labelled(title, about)}
      disabled={off}
      onPress={onPress}
      style={styles.action}
    >
      <Icon name={icon} size={20} color={ink} />
      <Txt w="bold" size={13} color={ink} center>
        {title}
      </Txt>
    </Press>
  );
}

/**
 * The time never shrinks but stops at 70% of the row, which leaves the rest to the sender's name.
 * The three actions share the width equally.
 */
const styles = StyleSheet.create({
  card: { gap: 10, padding: 14, paddingBottom: 4, borderRadius: radius.l },
  top: { flexDirection: 'row', alignItems: 'center', gap: 8 },
  time: { flexShrink: 0, maxWidth: '70%' },
  sender: { flex: 1, textAlign: 'auto' },
  actions: { flexDirection: 'row', borderTopWidth: StyleSheet.hairlineWidth },
  action: {
    flex: 1,
    minHeight: 56,
    alignItems: 'center',
    justifyContent: 'center',
    gap: 2,
    paddingVertical: 8,
  },
});
