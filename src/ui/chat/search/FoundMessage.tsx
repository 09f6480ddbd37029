/*
 * Turns a found message into a pressable row with the sender's name and role, up to two lines of
 * text and the day. The same values form the row's accessibility label, so a screen reader says
 * what the row shows. Where a system message has no sender to name, both leave the name out.
 */
import { StyleSheet } from 'react-native';
import { commaList, dayLabel, labelled } from '@/i18n/format';
import { isSupportSystemText, localizeDisplayName, localizeSystem } from '@/i18n/server';
import { isSupportChat } from '@/lib/private-messages';
import type { MessageRecord } from '@/lib/records';
import { CutText, legible, Press, Txt } from '../../kit';
import { useTheme } from '../../kit/look/theme';
import { NameWithRole } from '../../message/NameWithRole';
import { quotedText } from '../../message/quoted-text';
import { roleLabel } from '../../message/role-label';

interface FoundMessageProps {
  chatId: string;
  message: MessageRecord;
  /**
   * Gets the message's `seq`. A message whose `seq` is null has no place to lead to, so pressing
   * its row does nothing.
   */
  onPick: (seq: number) => void;
}

/** A search result that leads to its message. */
export function FoundMessage({ chatId, message, onPick }: FoundMessageProps) {
  const theme = useTheme();
  const { kind, text, sender, seq, created_at: time } = message;
  const isSystem = kind === 'system';
  /** Status messages of a support chat name no sender. */
  const isNameless = isSystem && (isSupportChat(chatId) || isSupportSystemText(text));
  const post = roleLabel(sender.role, sender.title);
  const name = localizeDisplayName(sender.name);
  // Only messages that aren't system messages have a fallback: an empty text is replaced by what
  // `quotedText` makes of the message.
  const words = isSystem ? localizeSystem(text) : text || quotedText(message);
  const day = dayLabel(time);
  return (
    <Press
      accessibilityLabel={commaList([
        isNameless ? words : labelled(commaList([name, post]), words),
        day,
      ])}
      onPress={() => seq !== null && onPick(seq)}
      style={[styles.row, { borderBottomColor: theme.line }]}
    >
      {!isNameless && (
        <NameWithRole
          name={name}
          post={post}
          w="bold"
          size={13.5}
          color={legible(theme.accent, theme.bg)}
        />
      )}
      <CutText lines={2} textFlow="content">
        {words}
      </CutText>
      <Txt size={12.5} dim={2}>
        {day}
      </Txt>
    </Press>
  );
}

/**
 * The border's colour depends on the theme, so the component adds it to this fixed style.
 */
const styles = StyleSheet.create({
  row: {
    paddingHorizontal: 18,
    paddingVertical: 10,
    gap: 1,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
