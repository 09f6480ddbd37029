import { StyleSheet, View } from 'react-native';
import { t } from '@/i18n';
import type { NameCheckAnswer } from '@/lib/records';
import { useTheme } from '../look/theme';
import { Announced } from '../text/Announced';
import { Txt } from '../text/Txt';

interface NameNoteProps {
  /** The rules for such names. */
  rules: string;
  answer: NameCheckAnswer | null;
}

/** Shows the rules, or whether the name is free, in the same space: nothing below moves. */
export function NameNote({ rules, answer }: NameNoteProps) {
  const theme = useTheme();
  return (
    <View style={styles.note}>
      <Txt size={13} dim={3} aria-hidden={!!answer} style={{ opacity: answer ? 0 : 1 }}>
        {rules}
      </Txt>
      <View style={StyleSheet.absoluteFill}>
        <Announced size={13} color={answer?.ok ? theme.accent : theme.danger}>
          {answer && verdict(answer, rules)}
        </Announced>
      </View>
    </View>
  );
}

const verdict = ({ ok, reason }: NameCheckAnswer, rules: string): string => {
  if (ok) return t('common.available');
  return reason?.endsWith('_taken') ? t('common.nameTaken') : rules;
};

/** Nearer to its field than to what follows. */
const styles = StyleSheet.create({ note: { marginTop: -8, marginBottom: 4 } });
