/*
 * Draws one row of the activity log: a day heading where a day begins, then a card with an icon, a
 * sentence, quoted texts and the time. The sentence helpers supply the words, the icon and the
 * number of the message concerned; the code here chooses the colours and which texts to quote. A
 * row with a message number opens the chat at that message.
 */
import { StyleSheet, View } from 'react-native';
import { direction, t } from '@/i18n';
import { clock, dayLabel } from '@/i18n/format';
import { openChatScreen } from '@/lib/navigation';
import type { AuditEventRecord } from '@/lib/records';
import { Icon, Press, Txt, veiled } from '../../kit';
import { radius, useTheme } from '../../kit/look/theme';
import { describeEntry, messageOf } from './sentences';

/** The opacity of the danger colour behind the icon. */
const TINT = 0.12;

interface LogEntryProps {
  chatId: string;
  event: AuditEventRecord;
  /**
   * Decided by the list, since an entry doesn't know its neighbours.
   */
  beginsDay: boolean;
}

export function LogEntry({ chatId, event, beginsDay }: LogEntryProps) {
  // Compared with undefined below, not tested for truth, so a number of 0 would still open the
  // chat.
  const seq = messageOf(event);
  // The heading lies outside the pressable part, so pressing the day opens nothing.
  return (
    <View>
      {beginsDay && (
        <Txt w="bold" size={13} dim={2} accessibilityRole="header" style={styles.day}>
          {dayLabel(event.at)}
        </Txt>
      )}
      {seq === undefined ? (
        <Entry event={event} />
      ) : (
        <Press dim={false} onPress={() => openChatScreen(chatId, seq)}>
          <Entry event={event} />
        </Press>
      )}
    </View>
  );
}

function Entry({ event }: { event: AuditEventRecord }) {
  const theme = useTheme();
  const { icon, text, isGrave } = describeEntry(event);
  const { kind, at } = event;
  // Entries may come without a detail. The empty object turns the texts below into undefined, for
  // which Quote draws nothing.
  const detail = event.detail ?? {};
  // Not the same as `isGrave`: deleting one's own item quotes the text with a danger edge but
  // keeps the accent icon, while a ban has the danger icon and no quote.
  const isDeletion = kind === 'delete' || kind === 'delete_own';
  // The sentence gets its direction from the app, whatever script the name in it has, while a
  // quote follows its own content. An edit shows the new text first, then the former one, told
  // apart by its edge and label.
  return (
    <View style={[styles.entry, { backgroundColor: theme.surface }]}>
      <View
        style={[
          styles.tile,
          {
            backgroundColor: isGrave ? veiled(theme.surface, theme.danger, TINT) : theme.accentSoft,
          },
        ]}
      >
        <Icon name={icon} size={18} color={isGrave ? theme.danger : theme.accent} />
      </View>
      <View style={styles.texts}>
        <Txt size={14.5} style={{ writingDirection: direction }}>
          {text}
        </Txt>
        {kind === 'edit' && (
          <>
            <Quote>{detail.after}</Quote>
            <Quote edge={theme.accent} label={t('chat.audit.originalTextId')}>
              {detail.before}
            </Quote>
          </>
        )}
        {isDeletion && <Quote edge={theme.danger}>{detail.text}</Quote>}
        <Txt size={12} dim={3}>
          {clock(at)}
        </Txt>
      </View>
    </View>
  );
}

interface QuoteProps {
  /** The colour of the line at the side where reading starts. */
  edge?: string;
  label?: string;
  children?: string | null;
}

function Quote({ edge, label, children }: QuoteProps) {
  const theme = useTheme();
  // Covers null, undefined and an empty text, so callers can pass optional fields unchecked and no
  // empty box appears.
  if (!children) return null;
  return (
    <View
      style={[
        styles.quote,
        { backgroundColor: theme.surface2 },
        edge !== undefined && { borderStartWidth: 3, borderStartColor: edge },
      ]}
    >
      {label !== undefined && (
        <Txt w="bold" size={12} dim={2}>
          {label}
        </Txt>
      )}
      <Txt size={13.5} textFlow="content">
        {children}
      </Txt>
    </View>
  );
}

/**
 * The tile has a fixed size and `texts` takes the remaining width, so long sentences wrap beside
 * the icon.
 */
const styles = StyleSheet.create({
  day: { marginHorizontal: 18, marginTop: 18, marginBottom: 2 },
  entry: {
    flexDirection: 'row',
    gap: 12,
    padding: 12,
    marginHorizontal: 12,
    marginTop: 8,
    borderRadius: radius.l,
  },
  tile: { width: 34, height: 34, borderRadius: 10, alignItems: 'center', justifyContent: 'center' },
  texts: { flex: 1, gap: 6 },
  quote: { borderRadius: radius.s, paddingHorizontal: 10, paddingVertical: 6 },
});
