import { StyleSheet, View } from 'react-native';
import { countLabel } from '@/i18n/format';
import type { MessageRecord } from '@/lib/records';
import { Txt } from '@/ui/kit';
import { LRM, useTheme } from '@/ui/theme';

interface PollCardProps {
  chatId: string;
  m: MessageRecord;
  mine: boolean;
  /** Drawn beside the card itself, for a moment: nothing in it moves. */
  isCopy: boolean;
}

/** A poll to read: its question, its options and how many voted. */
export function PollCard({ m, mine }: PollCardProps) {
  const theme = useTheme();
  const ink = mine ? theme.mineInk : theme.ink;
  if (!m.poll) return null;
  return (
    <View style={styles.card}>
      <Txt w="bold" size={15.5} color={ink} textFlow="content">
        {m.text}
      </Txt>
      {m.poll.options.map(({ id, text, votes }) => (
        <View key={id} style={styles.option}>
          <Txt size={14.5} color={ink} textFlow="content" style={styles.words}>
            {text}
          </Txt>
          {votes !== null && (
            <Txt w="bold" size={13} color={ink}>
              {LRM + votes}
            </Txt>
          )}
        </View>
      ))}
      <Txt size={12} color={ink} style={styles.quiet}>
        {countLabel(m.poll.total, 'votes')}
      </Txt>
    </View>
  );
}

const styles = StyleSheet.create({
  card: { width: 260, maxWidth: '100%', gap: 6 },
  option: {
    flexDirection: 'row',
    justifyContent: 'space-between',
    gap: 10,
    paddingVertical: 6,
    borderBottomWidth: StyleSheet.hairlineWidth,
    borderColor: 'rgba(128,128,128,0.5)',
  },
  words: { flex: 1 },
  quiet: { opacity: 0.7 },
});
