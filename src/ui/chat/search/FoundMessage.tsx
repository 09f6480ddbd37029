import { StyleSheet } from 'react-native';
import { direction } from '@/i18n';
import { commaList, dayLabel, labelled } from '@/i18n/format';
import { isSupportSystemText, localizeDisplayName, localizeSystem } from '@/i18n/server';
import type { MessageRecord } from '@/lib/records';
import { legible, Press, Txt } from '../../kit';
import { nameWithRole, roleLabel } from '../../message/role-label';
import { useTheme } from '../../theme';

interface FoundMessageProps {
  chatId: string;
  message: MessageRecord;
  onPick: (seq: number) => void;
}

/** A message that a search has found, as a row that leads to it. */
export function FoundMessage({ chatId, message, onPick }: FoundMessageProps) {
  const theme = useTheme();
  const { kind, text, sender, seq, created_at: time } = message;
  const isSystem = kind === 'system';
  /** How a private chat stands is nobody's deed. */
  const isNameless = isSystem && (chatId.startsWith('sup_') || isSupportSystemText(text));
  const post = roleLabel(sender.role, sender.title);
  const name = localizeDisplayName(sender.name);
  const words = isSystem ? localizeSystem(text) : text;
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
        <Txt
          w="bold"
          size={13.5}
          numberOfLines={1}
          color={legible(theme.accent, theme.bg)}
          style={post !== '' && styles.withRole}
        >
          {nameWithRole(name, post)}
        </Txt>
      )}
      <Txt numberOfLines={2} textFlow="content">
        {words}
      </Txt>
      <Txt size={12.5} dim={2}>
        {day}
      </Txt>
    </Press>
  );
}

const styles = StyleSheet.create({
  // A name alone keeps its own direction, or it would be cut off at its beginning.
  withRole: { writingDirection: direction },
  row: {
    paddingHorizontal: 18,
    paddingVertical: 10,
    gap: 1,
    borderBottomWidth: StyleSheet.hairlineWidth,
  },
});
